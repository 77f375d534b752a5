/*
 * Pays the player for the tile where the figure comes to rest, and lays out the ring with its
 * gifts. Arrival goes through the virtual OnArrive: the box and the chest note their claim first
 * and then hand over to RewardTile, which books and gives the rewards. FillForToday deals new coin
 * amounts and box gifts onto tiles that are built once with the board. The claim of the chest is
 * also what IsChestReached goes by.
 */
#include "game/events/daily_dice_quest/DiceBoard.h"

#include "foundation/utility/EnumerableExtension.h"
#include "foundation/utility/ProbabilityCalculator.h"
#include "game/events/common/SeasonEvent.h"
#include "game/rewards/RewardManager.h"

using Q7NModule::Utility::PickRandom;

namespace Custom::DailyDiceQuest
{

void RewardTile::OnArrive()
{
    // Rewards() is asked twice, here and in the next line, so an override has to give the same
    // answer both times. One that drew at random could book one gift and give another.
    SeasonEvent::Paid(Rewards());
    RewardManager::GiveRewards(Rewards(), MarrowbyStatus::EARN, Where);
}

RandomRewardTile::RandomRewardTile(int order)
    : IsClaimed(fmt::format("RandomRewardTile_{}_IsClaimed", order), InCloud),
      Reward(fmt::format("RandomRewardTile_{}_RewardInfo", order), OnPhone, RewardInfo::Coin(100)),
      IsSeenOpen(fmt::format("RandomRewardTile_{}_IsSeenOpen", order), InCloud)
{}

void RandomRewardTile::OnArrive()
{
    // A second stop on an opened box pays nothing until Reset closes it again.
    if (IsClaimed()) return;
    IsClaimed = true;
    RewardTile::OnArrive();
}

void RandomRewardTile::Reset()
{
    IsClaimed = false;
    IsSeenOpen = false;
}

RewardInfos ChestRewardTile::Rewards() const
{
    return {RewardInfo::Coin(900),        RewardInfo::HeartInfinite(30), RewardInfo::InfiniteLine(15),
            RewardInfo::InfiniteBomb(15), RewardInfo::Hammer(1),         RewardInfo::HoneyBrush(1),
            RewardInfo::HoneyStick(1),    RewardInfo::MiniBomb(1),       RewardInfo::MagicGlove(1)};
}

void ChestRewardTile::OnArrive()
{
    IsClaimed = true;
    RewardTile::OnArrive();
}

// ---- the ring

static std::vector<Ref<BoardGame::BoardGameTile>> MakeTiles()
{
    std::vector<Ref<BoardGame::BoardGameTile>> tiles(DiceBoard::TileCount);
    int order = 0;
    // The order becomes part of the saved key, counted from 1: tile 2 is coin tile 1 and tile 26
    // is coin tile 4. Another numbering would attach saved amounts to other tiles.
    for (const size_t tile : {2, 7, 21, 26}) tiles[tile] = New<CoinRewardTile>(++order);
    order = 0;
    for (const size_t tile : {10, 18}) tiles[tile] = New<RandomRewardTile>(++order);
    tiles[4] = New<BonusRewardTile>(RewardInfo::HeartInfinite(10));
    tiles[12] = New<BonusRewardTile>(RewardInfo::InfiniteLine(10));
    tiles[16] = New<BonusRewardTile>(RewardInfo::InfiniteRainbow(10));
    tiles[24] = New<BonusRewardTile>(RewardInfo::InfiniteBomb(10));
    tiles[DiceBoard::ChestTile] = New<ChestRewardTile>();
    // This has to come last, as it puts a plain tile in each place that is still empty.
    for (Ref<BoardGame::BoardGameTile>& tile : tiles)
        if (!tile) tile = New<BoardGame::BoardGameTile>();
    return tiles;
}

DiceBoard::DiceBoard()
    : BoardGameController({New<BoardGame::BoardGameToken>()}, MakeTiles()), chest(dynamic_cast<ChestRewardTile*>(Tiles()[ChestTile].Get()))
{}

template <class Tile> std::vector<Tile*> DiceBoard::All() const
{
    std::vector<Tile*> found;
    for (const Ref<BoardGame::BoardGameTile>& tile : Tiles())
        if (auto* const one = dynamic_cast<Tile*>(tile.Get())) found.push_back(one);
    return found;
}

bool DiceBoard::IsChestReached() const
{
    // The claim is set as soon as the figure arrives, before its walk is shown. Until that walk is
    // over the chest does not count as reached.
    const bool isOnItsWay = IsWalkToShow() && GetCurrentTileIndex() == ChestTile;
    return chest->IsClaimed() && !isOnItsWay;
}

int DiceBoard::DistanceToChest() const
{
    // The result runs from 1 to 28. Tile 13 gives 1, tile 20 gives -6 + 28 = 22, and the chest
    // tile itself gives a full round of 28, not 0.
    const int distance = ChestTile - GetCurrentTileIndex();
    return distance > 0 ? distance : distance + TileCount;
}

static RewardInfo DrawBooster()
{
    // The five weights add up to 100.
    return Q7NModule::Utility::ProbabilityCalculator::Calculate(std::vector<std::pair<int, RewardInfo>>{{30, RewardInfo::Hammer(1)},
                                                                                                        {20, RewardInfo::HoneyBrush(1)},
                                                                                                        {20, RewardInfo::HoneyStick(1)},
                                                                                                        {15, RewardInfo::MiniBomb(1)},
                                                                                                        {15, RewardInfo::MagicGlove(1)}});
}

void DiceBoard::FillForToday()
{
    const std::vector coinTiles = All<CoinRewardTile>();
    // There must be at least as many amounts as coin tiles, now seven for four, and none above the
    // 50 that CoinCount allows.
    const std::vector amounts = PickRandom(std::array{20, 25, 30, 35, 40, 45, 50}, int(coinTiles.size()));
    for (size_t i = 0; i < coinTiles.size(); ++i) coinTiles[i]->CoinCount = amounts[i];

    // One gift for each of the two boxes. A further box in MakeTiles needs a further gift here, or
    // the loop below reads past the end.
    RewardInfos gifts{RewardInfo::Coin(100), DrawBooster()};
    if (Random::Range(0, 2) == 1) std::swap(gifts[0], gifts[1]);
    const std::vector boxes = All<RandomRewardTile>();
    for (size_t i = 0; i < boxes.size(); ++i)
    {
        boxes[i]->Reward = gifts[i];
        boxes[i]->Reset();
    }
}

}
