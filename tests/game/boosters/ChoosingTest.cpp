/*
 * Checks the choices made before a level, namely ready boosters and the character carousel, and
 * also the characters' assets, a figure's animations and the gift after an update. Open() puts a
 * small canvas of its own into the lobby, holding the selector and the ready boosters without a
 * popup around them. Tests then initialise either part with a level number, and do so again to
 * move the player on without building the panel anew. What was chosen is read back through the
 * static helpers, not from the panel alone.
 */
#include "engine/core/Words.h"
#include "engine/scene/Template.h"
#include "game/app/AppUpdateAssistant.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/BoosterHolder.h"
#include "game/boosters/buttons/ReadyBoosterHandler.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/boosters/selector/CharacterBoosterSelector.h"
#include "game/boosters/use/MaskHandlers.h"
#include "game/levels/PlayerInfo.h"
#include "tests/game/economy/Owning.h"
#include "tests/GameTest.h"

namespace Custom
{

/// What is chosen before a level, on a bare panel.
class Choosing : public GameTest
{
protected:
    using Status = ReadyBoosterHandler::DRAW_TYPE;

    // Builds both parts but initialises neither, so a test has to call Initialize on the selector
    // or InitializeBoosters on the holder before it uses them. The "use" attributes pull in the
    // named templates, and the canvas puts the panel on the Front layer.
    static void Open()
    {
        GoToLobby();
        const Ref<Node> panel = Template::Read(R"(
            <node name="Choices">
              <Canvas sortingLayer="Front" sortingOrder="-5500"/>
              <node name="Panel" size="640 760"><Image sprite="Panel" mode="Sliced"/></node>
              <node name="Selector" use="CharacterSelector" pos="0 120"/>
              <node name="Ready" use="ReadyBoosters" pos="0 -210"/>
            </node>)",
                                               "Choices")
                                    ->Make();
    }
    static CharacterBoosterSelector& Selector() { return *WaitFor("Choices/Selector").Get<CharacterBoosterSelector>(); }
    static BoosterHolder& Holder() { return *WaitFor("Choices/Ready").Get<BoosterHolder>(); }
    static Status StatusOf(BoosterType type) { return BoosterHelper::GetBoosterButton(type).As<ReadyBoosterHandler>()->Status(); }
    static std::string Chosen()
    {
        return CharacterBoosterTypeConvertExtension::GetCharacterName(CharacterBoosterHelper::SelectedBoosterIndex());
    }
    // The pause gives the carousel time to settle, so that the choice is not read in the middle of
    // a turn.
    static void TapAndLook(Vector2 screen)
    {
        TapAt(screen);
        Wait(0.4);
    }
    // Waits even when no picture is taken, so runs with and without FILMS have the same timing.
    static void Look(const std::string& name)
    {
        Wait(0.7);
        if (std::getenv("FILMS")) Shoot("choosing_" + name);
    }
};

TEST_F(Choosing, ReadyBoostersShowWhatThePlayerHas)
{
    PrepareCleared(3);
    Play([]
    {
        Open();
        // Level 2 comes before the first character, so the tap in the middle of the carousel
        // further down only brings the toast that names level 3.
        Selector().Initialize(2, LevelPlayMode::Normal, {});
        Holder().InitializeBoosters(4);
        Tap("Ready/Bomb");
        EXPECT_EQ(TextOf("Ready/Bomb/Bubble/Text"), "Level 7");
        EXPECT_EQ(StatusOf(BoosterType::BOMB), Status::LOCKED);
        Look("locked");
        TapAndLook({5, 5});
        TapAndLook({360, 820});
        EXPECT_EQ(TextOf("ToastMessageAnim"), "Your friend waits on level 3");

        // Moves the same panel on to level 7, where the bomb is unlocked. The save is changed
        // first and the holder initialised after it, so that the new state is what the buttons
        // show.
        PlayerInfo::HighestClearedLevelIndex = 6;
        Holder().InitializeBoosters(7);
        EXPECT_EQ(StatusOf(BoosterType::BOMB), Status::AVAILABLE_COUNT);
        EXPECT_EQ(TextOf("Ready/Bomb/Free"), "Free") << "he has none, and may take one on the level that brings them";
        EXPECT_FALSE(IsShown("Ready/Bomb/Count"));
        Look("free");

        PlayerInfo::HighestClearedLevelIndex = 11;
        Own("bomb", 2);
        Own("coin", 1800);
        Holder().InitializeBoosters(12);
        // Given after the holder was initialised, so the button has to take it up while it is
        // open. A tap doesn't let go of an unlimited booster, whereas the bomb goes from SELECTED
        // back to AVAILABLE_COUNT on its second tap.
        BoosterHelper::AddInfiniteBoosterTime(BoosterType::LINE, 1); // a gift that comes just now
        Selector().Initialize(12, LevelPlayMode::Normal, {});
        Tap("Ready/Line");
        EXPECT_TRUE(BoosterHelper::IsReadyBoosterSelected(BoosterIndex::START_WITH_LINE_PIECE)) << "an unlimited one stays chosen";
        Tap("Ready/Bomb");
        EXPECT_EQ(StatusOf(BoosterType::BOMB), Status::SELECTED);
        Holder().ActivateAroundParticle(true);
        Look("boosters");
        Tap("Ready/Bomb");
        EXPECT_EQ(StatusOf(BoosterType::BOMB), Status::AVAILABLE_COUNT);

        // None is owned, so the tap leads to the purchase, and what was bought is selected without
        // another tap.
        Tap("Ready/Rainbow");
        Tap("BoosterPurchasePopup/Buy");
        WaitUntil([] { return StatusOf(BoosterType::RAINBOW) == Status::SELECTED; });
        Pass(TimeSpan::FromMinutes(2));
        WaitUntil([] { return StatusOf(BoosterType::LINE) != Status::INFINITE; });
        EXPECT_FALSE(BoosterHelper::IsReadyBoosterSelected(BoosterIndex::START_WITH_LINE_PIECE)) << "it would cost him one of his own now";
    });
}

TEST_F(Choosing, ReadyBoostersAreLiftedOverTheLobbysDarkUntilAllAreLetDown)
{
    PrepareCleared(11);
    Play([]
    {
        Open();
        Holder().InitializeBoosters(12);
        const auto areLifted = [](bool line, bool bomb)
        {
            return BoosterHelper::GetBoosterButton(BoosterType::LINE)->IsLifted() == line &&
                   BoosterHelper::GetBoosterButton(BoosterType::BOMB)->IsLifted() == bomb;
        };
        EXPECT_FALSE(IsShown("BoosterMask/Dark"));
        // Each call lifts one more button and leaves the earlier ones up. NONE takes away the dark
        // but lowers nothing; the buttons go down only with UpdateBoosterOrderInLayerToDefault, so
        // ending the mask takes both calls.
        MaskHandler::ToggleBoosterMask(BoosterType::LINE, false);
        EXPECT_TRUE(IsShown("BoosterMask/Dark") && areLifted(true, false));
        Look("lifted");
        MaskHandler::ToggleBoosterMask(BoosterType::BOMB, false);
        EXPECT_TRUE(areLifted(true, true));
        MaskHandler::ToggleBoosterMask(BoosterType::NONE, false);
        EXPECT_TRUE(!IsShown("BoosterMask/Dark") && areLifted(true, true));
        MaskHandler::UpdateBoosterOrderInLayerToDefault();
        EXPECT_TRUE(areLifted(false, false));
    });
}

TEST_F(Choosing, TheCarouselTurnsAmongThoseWhoAreUnlocked)
{
    PrepareCleared(24);
    Play([]
    {
        Open();
        Holder().InitializeBoosters(25);
        // Shared by the callbacks of both Initialize calls below, so the 7 expected later covers
        // both of them together. The choice itself changes five times between the swipes and taps.
        int told = 0;
        Selector().Initialize(25, LevelPlayMode::Normal, [&] { ++told; });
        EXPECT_EQ(TextOf("NewFriend/Words"), "Your new friend\nLemon Chick is unlocked!");
        Look("new");
        const Canvas& confetti = *WaitFor("NewFriend/Confetti").Get<Canvas>();
        EXPECT_TRUE(confetti.GetSortingLayer() == SortingLayer::Front && confetti.SortingOrder() == 4200) << "it falls before him";
        Tap("NewFriend");
        // The same level a second time: the new friend has been greeted and must not be greeted
        // again. The confetti's canvas, held since the first time, must be back at its ordinary
        // layer and order.
        Selector().Initialize(25, LevelPlayMode::Normal, [&] { ++told; });
        Step(3);
        EXPECT_FALSE(Selector().IsTutorialOn());
        EXPECT_TRUE(confetti.GetSortingLayer() == SortingLayer::Canvas && confetti.SortingOrder() == 0);
        EXPECT_EQ(Chosen(), "Vavoz");

        // Speed counts as well as distance. 30 pixels in 4 frames is a flick of 7.5 a frame and
        // turns by one; 150 pixels in 60 frames is a slow 2.5 and falls back; 260 pixels, though
        // slow too, goes far enough to turn.
        const struct
        {
            float distance;
            int frames;
            const char* chosen;
        } swipes[] = {{-30, 4, "Duvav"}, {150, 60, "Duvav"}, {260, 60, "Vavoz"}, {30, 4, "Vavodu"}};
        for (const auto& [distance, frames, chosen] : swipes)
        {
            Drag({300, 820}, {300 + distance, 820}, frames);
            Wait(0.4);
            EXPECT_EQ(Chosen(), chosen) << distance;
        }
        // Seen from x = 360, the taps lie 89 to the right, 92 to the right and 92 to the left. The
        // first still hits the figure in the middle and changes nothing; the other two turn to a
        // neighbour.
        for (const auto& [x, chosen] : {std::pair(449.f, "Vavodu"), {452.f, "Vavoz"}, {268.f, "Vavodu"}})
        {
            TapAndLook({x, 820});
            EXPECT_EQ(Chosen(), chosen) << x;
        }
        Tap("Windows/Green");
        EXPECT_EQ(TextOf("Selector/Locked/Box/Text"), "Unlocks at level 51");
        EXPECT_EQ(told, 7);
        Look("window");
        TapAndLook({5, 5});

        // At level 120 the green one is unlocked. The Master can be chosen as well, although a
        // toast says that he is away.
        Selector().Initialize(120, LevelPlayMode::Normal, {});
        Tap("Windows/Green");
        Look("green");
        Tap("Windows/Rainbow");
        EXPECT_EQ(TextOf("ToastMessageAnim"), "The Master will be back soon!");
        EXPECT_EQ(Chosen(), "Master");
        Look("master");

        // Without a recommendation chance decides. One who is locked has the badge, and is not chosen.
        PlayerInfo::HighestClearedLevelIndex = 5;
        const auto hasBadge = [](const char* color) { return IsShown(fmt::format("Windows/{}/Best", color)); };
        // Ten draws, because a single one could happen to pick an unlocked character. Each time
        // exactly one window has the badge, and the choice stays with Duvav.
        for (int i = 0; i < 10; ++i)
        {
            Selector().Initialize(9999, LevelPlayMode::DailyEvent, {});
            EXPECT_EQ(Chosen(), "Duvav");
            EXPECT_EQ(std::ranges::count_if(std::array{"Red", "Blue", "Yellow", "Green", "Rainbow"}, hasBadge), 1);
        }
    });
}

TEST_F(Choosing, EachCharacterHasHisWordsAndPictures)
{
    Play([]
    {
        using Convert = CharacterBoosterTypeConvertExtension;
        WaitForPage();
        // Words, icon, templates and settings are all looked up by the character's name or index,
        // so a character added to this table without one of them fails here, under his name.
        for (const auto& [number, level] : CharacterBoosterData::UnlockLevelByIndex())
        {
            const CharacterIndex character(number);
            const std::string name = Convert::GetCharacterName(character);
            SCOPED_TRACE(name);
            for (const std::string& key : {name, "DailyDiceQuest_CharacterBoosterUseQuest_" + name})
                EXPECT_TRUE(LocalizationHelper::TryGetString(key)) << key;
            EXPECT_TRUE(Sprite::Exists("icon_dailydice_cha_" + InSmallLetters(name)));
            for (const char* kind : {"Marshmallow", "MarshSelector"})
                EXPECT_TRUE(Template::Named(Convert::GetTemplateName(kind, character)));
            EXPECT_TRUE(CustomBoosterGlobalSetting::GetDefault(character));
        }
    });
}

TEST_F(Choosing, AFigureDoesNotRepeatHimselfNorLeaveHisDance)
{
    Play([]
    {
        using Type = CharacterAnimationHandler::AnimationType;
        WaitForPage();
        const Ref<Node> figure = Template::Named("MarshmallowGreen")->Make();
        auto& handler = *figure->Get<CharacterAnimationHandler>();
        const Animation& animation = *figure->Get<Animation>();
        handler.SetAnimation(Type::Special);
        Wait(0.5);
        // Asking for the animation that already plays must not start it over: after half a second
        // its time has to be past 0.4. In the same way a second Ready leaves the figure in the
        // idle that follows it.
        handler.SetAnimation(Type::Special);
        EXPECT_GT(animation.StateTime(), 0.4f);
        handler.SetAnimation(Type::Ready);
        Wait(4);
        handler.SetAnimation(Type::Ready);
        EXPECT_EQ(animation.State(), "readyIdle");

        // The task ends when the booster leaves his hand, not with the animation: it is open after
        // 0.4 seconds and done by 0.55.
        const Task<> thrown = handler.AnimateThrowBooster();
        Wait(0.4);
        EXPECT_FALSE(thrown.IsDone());
        Wait(0.15);
        EXPECT_TRUE(thrown.IsDone());

        handler.SetAnimation(Type::Clear);
        // Fail can't break into the dance of a cleared level. Appear does end it, after which
        // other animations play again.
        handler.SetAnimation(Type::Fail);
        EXPECT_EQ(animation.State(), "clear");
        handler.SetAnimation(Type::Appear);
        // The false turns off this figure's sounds. Making him inactive turns them on again, so a
        // figure that is used once more is not silent by leftover state.
        handler.SetAnimationRepeatedly(Type::Special, false);
        Wait(3);
        EXPECT_EQ(animation.State(), "special");
        EXPECT_FALSE(handler.IsSoundEnabled());
        figure->SetActive(false);
        EXPECT_TRUE(handler.IsSoundEnabled());
    });
}

TEST_F(Choosing, AnUpdateFromBeforeTheGloveGivesOne)
{
    PrepareCleared(23);
    Play([]
    {
        GoToLobby();
        AppUpdateAssistant::TestOnAppUpdated("23.0809.00", "24.0101.00");
        EXPECT_TRUE(BoosterHelper::ShowUpdateGuideIfCan().IsDone());
        // The first round has to claim the glove from the popup. In the second the same update is
        // reported again, and the guide must finish without a tap and leave the count at 1.
        for (int update = 0; update < 2; ++update)
        {
            AppUpdateAssistant::TestOnAppUpdated("23.0701.00", "24.0101.00");
            const Task<> shown = BoosterHelper::ShowUpdateGuideIfCan();
            if (update == 0) Tap("MagicGloveGuidePopup/Claim");
            WaitUntil([&] { return shown.IsDone(); });
            EXPECT_EQ(Wallet::GetItemCount("magic_glove"), 1);
        }
    });
}

}
