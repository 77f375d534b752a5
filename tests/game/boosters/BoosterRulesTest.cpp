/*
 * Checks the rules for boosters and characters by calling them directly, without running the game.
 * The first tests cover the catalogue, unlocking by cleared levels and unlimited time; the later
 * ones cover the characters' unlocking, their gauge and who is recommended for a level. The
 * helpers keep progress, selection and restored saves in shared state, so the steps within a test
 * build on each other and cannot be reordered freely. Boards are drawn as rows of letters, one
 * letter for a piece.
 */
#include "engine/core/Calendar.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/ReadyBoosterHandler.h"
#include "game/boosters/characters/CharacterBooster.h"
#include "game/boosters/characters/CharacterBoosterChecker.h"
#include "game/boosters/characters/CharacterBoosterController.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/data/EventStanding.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/GameSaveData.h"
#include "game/levels/PlayerInfo.h"
#include "game/rewards/RewardManager.h"
#include "game/rules/definition/AfterMoveSteps.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "tests/game/economy/Owning.h"
#include "tests/game/rules/DrawnLevel.h"

#include <gtest/gtest.h>

namespace Custom
{

TEST(BoosterRules, TheCatalogueFindsItsOwn)
{
    const BoosterData& data = BoosterHelper::Data();
    const Ptr<Ability> hammer = BoosterHelper::GetBoosterAbility(BoosterType::HAMMER);
    EXPECT_EQ(data.FindBoosterByAbility(hammer.Get()), BoosterType::HAMMER);
    // The search goes by the object itself, so an equal copy is not found.
    EXPECT_EQ(data.FindBoosterByAbility(hammer->Clone().Get()), BoosterType::NONE);
    EXPECT_FALSE(BoosterHelper::GetBoosterAbility(BoosterType::BOMB));
    EXPECT_EQ(data.FindBoosterByItemId("liner"), BoosterType::LINE);
    EXPECT_EQ(data.FindBoosterByItemId("line_infinity"), BoosterType::NONE);
    EXPECT_EQ(BoosterExtension::ToBoosterType(BoosterIndex::DOUBLE_FLYER), BoosterType::NONE);
    EXPECT_TRUE(BoosterData::GetReadyBoosterEntities(BoosterIndex::DOUBLE_FLYER).empty());
    // The shares cover 0 to 1. The bound 0.5 already belongs to the bomb, and a full 1 must still
    // give the last booster instead of running past the end.
    for (const auto& [share, type] : {std::pair(0.49f, BoosterType::LINE), {0.5f, BoosterType::BOMB}, {1.f, BoosterType::RAINBOW}})
        EXPECT_EQ(BoosterData::FreeBoosterAt(share), type);
    EXPECT_EQ(BoosterData::GetBoosterName(BoosterType::NONE), "");
}

TEST(BoosterRules, ABoosterIsFreeOnItsLevelUntilThatIsCleared)
{
    // With none owned, a hammer is usable only where it is free.
    Own("hammer", 0);
    PlayerInfo::HighestClearedLevelIndex = 6;
    EXPECT_FALSE(BoosterHelper::IsBoosterUnlocked(BoosterType::HAMMER, 7));
    PlayerInfo::HighestClearedLevelIndex = 7;
    // Unlocking follows the player's progress and not the level asked about: with 7 cleared the
    // hammer is unlocked even on level 1. It is free on level 8 alone, and only until that is
    // cleared.
    EXPECT_TRUE(BoosterHelper::IsBoosterUnlocked(BoosterType::HAMMER, 1));
    EXPECT_FALSE(BoosterHelper::IsBoosterUsable(BoosterType::HAMMER, 1));
    EXPECT_TRUE(BoosterHelper::IsBoosterUsable(BoosterType::HAMMER, 8));
    PlayerInfo::HighestClearedLevelIndex = 8;
    EXPECT_FALSE(BoosterHelper::IsBoosterUsable(BoosterType::HAMMER, 8));

    EXPECT_EQ(BoosterHelper::GetUnlockedPlayBoosterOn(7), BoosterType::NONE);
    EXPECT_EQ(BoosterHelper::GetUnlockedPlayBoosterOn(8), BoosterType::HAMMER);
    // The key marks the gift as given, so the same level does not announce it twice.
    BoosterHelper::SetFreeUnlockBoosterKey(BoosterType::HAMMER);
    EXPECT_EQ(BoosterHelper::GetUnlockedPlayBoosterOn(8), BoosterType::NONE);
}

TEST(BoosterRules, UnlimitedTimesAddUpAndUnlock)
{
    OpenWalletAndLives();
    const auto minutesLeft = [] { return BoosterHelper::GetInfiniteBoosterRemainTime(BoosterType::LINE).TotalMinutes(); };
    EXPECT_TRUE(BoosterHelper::CanShowReadyTutorialNow());
    for (int i = 0; i < 2; ++i) EXPECT_TRUE(RewardManager::GiveReward(RewardInfo::InfiniteLine(30), false, "test"));
    EXPECT_NEAR(minutesLeft(), 60, 0.1);
    EXPECT_FALSE(BoosterHelper::CanShowReadyTutorialNow());
    // Selecting a second time must not undo the first. The booster is still selected, so the next
    // AddOrRemove takes it out, answers false and leaves none.
    for (int i = 0; i < 2; ++i) BoosterHelper::TrySelectInfiniteBooster();
    EXPECT_FALSE(BoosterHelper::IsAnyReadyBoosterSelectedExceptInfinite());
    EXPECT_FALSE(BoosterHelper::AddOrRemoveReadyBooster(BoosterIndex::START_WITH_LINE_PIECE));
    EXPECT_FALSE(BoosterHelper::IsAnyReadyBoosterSelected());

    // Two hours go past the 60 minutes. The timer's key is then gone, but what the gift unlocked
    // stays unlocked.
    Calendar::Pass(TimeSpan::FromHours(2));
    EXPECT_FALSE(BoosterHelper::IsInfiniteTime(BoosterType::LINE));
    EXPECT_FALSE(PlayerPrefsHelper::HasKey("TIMER_INFINITE_LINE"));
    EXPECT_TRUE(BoosterHelper::IsBoosterUnlocked(BoosterType::LINE, 1));
    // New time counts from now and not from the end that has passed, so 30 minutes are left.
    BoosterHelper::AddInfiniteBoosterTime(BoosterType::LINE, 30);
    EXPECT_NEAR(minutesLeft(), 30, 0.1);

    for (const BoosterType type : BoosterData::PlayBoosterTypes)
    {
        EXPECT_TRUE(RewardManager::GiveReward({RewardInfoType::TIME, BoosterHelper::GetBoosterItemId(type), 30}, false, "test"));
        EXPECT_TRUE(BoosterHelper::IsBoosterUnlocked(type, 1) && BoosterHelper::IsBoosterUsable(type, 1));
    }

    // Long times are given in whole hours, shorter ones in hours and minutes, and from exactly one
    // hour down in minutes and seconds: 3600 gives 60:00, and 545 is 9 times 60 and 5.
    for (const auto& [seconds, text] : {std::pair(150 * 3600, "150h"), {307 * 60, "5h 07m"}, {3600, "60:00"}, {545, "09:05"}})
        EXPECT_EQ(ReadyBoosterHandler::InfiniteTimeText(TimeSpan::FromSeconds(seconds)), text);
}

TEST(CharacterRules, EachComesAfterHisLevel)
{
    using Convert = CharacterBoosterTypeConvertExtension;
    EXPECT_FALSE(CharacterBoosterHelper::IsUnlock(CustomCharacterBoosterIndex::Red, 2));
    EXPECT_TRUE(CharacterBoosterHelper::IsUnlock(CustomCharacterBoosterIndex::Red, 3));
    // There is a value only on the very level that unlocks somebody; on level 10 it is empty and
    // must not be dereferenced.
    EXPECT_EQ(Convert::GetCharacterName(*CharacterBoosterHelper::IsPlayerOnUnlockLevel(9)), "Vavodu");
    EXPECT_FALSE(CharacterBoosterHelper::IsPlayerOnUnlockLevel(10));
    EXPECT_EQ(Convert::ToBoosterIndex(CustomColorIndex::GREEN), 3);
    EXPECT_EQ(Convert::GetCharacterName(Convert::ToBoosterSettingIndex(CustomColorIndex::PURPLE)), "None");

    EXPECT_LE(CharacterBoosterHelper::GetRecommendIndex(150, LevelPlayMode::Normal).Value, 2);
    // For a master the same level and mode lead to Rainbow, yet on level 100 Rainbow cannot be
    // played.
    EventStanding::IsMaster = true;
    EXPECT_EQ(CharacterBoosterHelper::GetRecommendIndex(150, LevelPlayMode::Normal), CustomCharacterBoosterIndex::Rainbow);
    EXPECT_FALSE(CharacterBoosterHelper::IsPlayable(CustomCharacterBoosterIndex::Rainbow, 100));
}

TEST(CharacterRules, TheGaugeGrowsWithTheMovesAndIsRestored)
{
    using Characters = CustomCharacterBoosterIndex;
    auto game = New<CustomGameInitializer>();
    auto level = New<DrawnLevel>(*game);
    level->Draw({"abcab", "cdacd", "abcab"});
    CurrentGameData::LevelIndex() = 101;
    // Stands for the start of a level: it takes the default setting of the selected character,
    // initialises the helper with it and returns the goal of the gauge. With isLevelsOwn the
    // setting counts as the level's own.
    const auto begin = [&](bool isLevelsOwn = false)
    {
        const auto setting = CustomBoosterGlobalSetting::GetDefault(CharacterBoosterHelper::SelectedBoosterIndex());
        setting->parameter.useCustomSetting = isLevelsOwn;
        CharacterBoosterHelper::SetBoosterSetting(*setting);
        CharacterBoosterHelper::Initialize(*level);
        return CharacterBoosterHelper::MaxMissionGoal();
    };
    // The goal depends on the character as well as on the moves: 25 moves give 36 for Blue but 12
    // for Rainbow.
    const struct
    {
        CharacterIndex character;
        int moves, goal;
    } cases[] = {{Characters::Blue, 25, 36},
                 {Characters::Yellow, 25, 55},
                 {Characters::Rainbow, 25, 12},
                 {Characters::Green, 18, 18},
                 {Characters::Red, 40, 30}};
    for (const auto& [character, moves, goal] : cases)
    {
        level->SetInitialAllowedMove(moves);
        CharacterBoosterHelper::SelectBooster(character);
        EXPECT_EQ(begin(), goal) << character.Value;
    }
    // Red is still selected with 40 moves, which gave 30 in the last case. A level's own setting
    // is not scaled by the moves and gives 25.
    EXPECT_EQ(begin(true), 25);

    level->SetInitialAllowedMove(25);
    CharacterBoosterGameSaveData saved{3, 140, Characters::Blue.Value, 0, 50}; // from before the gauges were tuned anew
    CharacterBoosterHelper::OnRecoverController(saved);
    // The save names Blue and a goal of 50. Restoring keeps the character and the charge, although
    // Red was selected, but the goal is worked out again: 36, as in the first case with 25 moves.
    saved.maxMissionGoal = 36;
    EXPECT_EQ(begin(), saved.maxMissionGoal);
    EXPECT_EQ(CharacterBoosterHelper::SaveData(), saved);
    EXPECT_TRUE(CharacterBoosterHelper::NeedCheck()) << "he was charged";
    const auto step = FindAfterMoveStep<CustomCheckCharacterBoosterStep>(*level);
    EXPECT_EQ(step->Boosters().size(), 1u);
    CharacterBoosterHelper::AddBooster();
    EXPECT_EQ(step->Boosters().size(), 2u) << "only a figure on the screen throws one set at a time";

    CurrentGameData::LevelIndex() = 9;
    begin();
    EXPECT_FALSE(CharacterBoosterHelper::IsActivated()) << "she comes after level 9";
    EXPECT_FALSE(CharacterBoosterHelper::NeedCheck());
}

TEST(CharacterRules, AnUnknownBoosterOfALevelsOwnSettingLeavesTheOthers)
{
    auto game = New<CustomGameInitializer>();
    auto level = New<DrawnLevel>(*game);
    const auto setting = CustomBoosterGlobalSetting::GetDefault(CustomCharacterBoosterIndex::Green);
    setting->parameter.useCustomSetting = true;
    // The null stands for a booster the game does not know. It sits between the two of the default
    // setting, so passing it over and going on behind it leaves both.
    setting->parameter.createBoosters.insert(setting->parameter.createBoosters.begin() + 1, nullptr);
    const auto thrower = New<CharacterBoosterController>(*level, *setting);
    const auto step = New<CustomCheckCharacterBoosterStep>();
    step->AddBooster(thrower->Setting().parameter.createBoosters);
    EXPECT_EQ(step->Boosters().size(), 2u);
}

TEST(CharacterRules, NobodyIsRecommendedBeforeHeIsUnlocked)
{
    const auto* levels = CharacterBoosterData::GetRecommendData("MASTER");
    // The loop below dereferences the table, and an empty one would pass without checking a thing,
    // so the test stops here if it is absent or blank.
    ASSERT_TRUE(levels && !levels->empty() && CharacterBoosterChecker::LoadData());
    for (const auto& [level, advice] : *levels)
    {
        const CharacterIndex character(advice.recommendBoosterIndex);
        // Strictly greater, because the character comes after his unlock level: Red's is 2, and he
        // can be played from 3.
        const bool isAnybodyThere = level > CharacterBoosterHelper::GetUnlockLevel(CustomCharacterBoosterIndex::Red);
        EXPECT_EQ(character.Value >= 0, isAnybodyThere) << level;
        // Read as an implication: where nobody is there yet, nothing more is asked. The && binds
        // before the ||.
        EXPECT_TRUE(!isAnybodyThere ||
                    CharacterBoosterHelper::IsUnlock(character, level) && CharacterBoosterHelper::IsPlayable(character, level))
            << level;
    }
}

// Empty entries are skipped, and blanks, a plus sign and a line break are allowed. The second 5
// merges with the first, and 8x is dropped whole instead of being read as 8.
TEST(CharacterRules, ABadEntryCostsOnlyItself) { EXPECT_EQ(CharacterBoosterChecker::ParseLevels("5,, +7\n,5,8x"), (std::set{5, 7})); }

TEST(CharacterRules, TheBoardsMostFrequentColourIsRecommended)
{
    auto game = New<CustomGameInitializer>();
    auto board = New<DrawnLevel>(*game);
    board->Draw({"bbdab", "dbddb", "bdbad"}); // 2 red, 7 yellow, 6 blue
    // Only colours whose character is unlocked compete, and -1 means nobody. On levels 3 and 8
    // there is just red (0), on 20 blue (2) beats him by 6 to 2, and from 30 yellow (1) wins with
    // 7. In an event the level does not matter, so yellow wins even on level 1.
    const struct
    {
        int level;
        bool isEvent;
        int character;
    } cases[] = {{2, false, -1}, {3, false, 0}, {8, false, 0}, {20, false, 2}, {30, false, 1}, {101, false, 1}, {1, true, 1}};
    for (const auto& [level, isEvent, character] : cases)
        EXPECT_EQ(CharacterBoosterHelper::CalculateRecommendBoosterIndex(*board, level, isEvent).Value, character) << level;
}

}
