/*
 * Works out the coins of a win's bonus time and sees to it that they are paid. When a win is
 * booked, the sum and the level's mode are saved as a note; paying clears the note and gives the
 * coins. A note that is still there when the Director's list is run is paid from there, so an
 * interrupted bonus time keeps its coins.
 */
#include "game/play/BonusCoins.h"

#include "engine/core/Random.h"
#include "foundation/utility/GaussianRandom.h"
#include "game/app/Director.h"
#include "game/data/SavedValue.h"
#include "game/economy/shop/piggy_bank/PiggyBankHelper.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelDifficultyHelper.h"
#include "game/levels/LevelRecords.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/rewards/RewardManager.h"
#include "game/rules/tactics/CustomTileExtension.h"

namespace Custom
{

static SavedValue<int> unpaidCoins{"GameSave_UnpaidBonusCoin", OnPhone}, unpaidMode{"GameSave_UnpaidBonusMode", OnPhone};

int BonusCoins::ForWin()
{
    if (!CurrentGameData::Kind().isOfTheMap) return AtStart;
    switch (const Difficulty difficulty = LevelDifficultyHelper::Instance().GetLevelDifficulty(CurrentGameData::LevelIndex()))
    {
    case Difficulty::NORMAL: return AtStart;
    case Difficulty::HARD: return AtHardStart;
    case Difficulty::SUPER_HARD: return AtSuperHardStart;
    default: throw std::out_of_range(fmt::format("no bonus for difficulty {}", int(difficulty)));
    }
}

int BonusCoins::ForPiece(const Entity* entity) { return entity && CustomTileExtension::IsSpecialPiece(*entity) ? Random::Range(1, 3) : 0; }

int BonusCoins::ForTheRest(const PlayGameController& level)
{
    // The product is cut to whole coins: 7 moves at a drawn factor of 1.5 make 10.5 and give 10.
    int coins = int(Q7NModule::Utility::GaussianRandom::NextClamped(1.5, 0.5, 1, 2) * level.AllowedMove());
    for (const Tile* tile : level.PlayingTiles()) coins += ForPiece(tile->Piece());
    return coins;
}

void BonusCoins::Note(int coins) { unpaidCoins = coins; }

static bool Give(int coins, LevelPlayMode mode)
{
    // The note goes first, so the same coins are not given a second time from it.
    unpaidCoins.Forget();
    if (LevelKind::Of(mode).isOfTheMap) PiggyBankHelper::CacheCoin(8 * coins);
    return RewardManager::GiveReward(RewardInfo::Coin(coins), false, "playscene_levelclear");
}

void BonusCoins::Pay(int coins)
{
    if (Give(coins, CurrentGameData::Kind().mode)) GainAnimateHelper::CacheNeedAnimateReward(RewardInfo::Coin(coins), GainWhere::BonusCoin);
}

static const ListEntry notesTheCoinsOfAWin(LevelRecords::Ended, LevelRecords::Phase::Counts,
                                           [](const GameEndResult& result, Ptr<PlayGameController> level)
{
    if (!result.IsCleared() || !CurrentGameData::Kind().hasBonusTime) return;
    BonusCoins::Note(BonusCoins::ForWin() + (level ? BonusCoins::ForTheRest(*level) : 0));
    // Saved beside the sum, because Give has to know the kind of level, and the current one may be
    // another by then.
    unpaidMode = int(CurrentGameData::Kind().mode);
});

static const ListEntry paysForAnInterruptedWin(Director::WithPlatform, Director::Late::RewardAnimations, []
{
    const int coins = std::min(unpaidCoins(), BonusCoins::Most);
    // If they can't be given now, the note stays for another time, as it is Give that forgets it.
    if (coins > 0 && RewardManager::CanGive(RewardInfo::Coin(coins))) Give(coins, LevelPlayMode(unpaidMode()));
});

}
