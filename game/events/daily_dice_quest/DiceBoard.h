#pragma once

#include "game/data/RewardInfo.h"
#include "game/events/daily_dice_quest/BoardGame.h"

namespace Custom::DailyDiceQuest
{

/// The place of all that the event pays in the economy log.
inline constexpr std::string_view Where = "event_dailydicequest";

/// A tile that pays when the figure comes to rest on it. What it has paid is seen a little later, or after the next start.
class RewardTile : public BoardGame::BoardGameTile
{
public:
    virtual RewardInfos Rewards() const = 0;
    void OnArrive() override; // pays them
};

/// The same gift each time.
class BonusRewardTile : public RewardTile
{
public:
    explicit BonusRewardTile(RewardInfo reward) : reward(std::move(reward)) {}
    RewardInfos Rewards() const override { return {reward}; }

private:
    const RewardInfo reward;
};

class CoinRewardTile final : public RewardTile
{
public:
    explicit CoinRewardTile(int order) : CoinCount(fmt::format("CoinRewardTile_{}_CoinCount", order), InCloud, 0, Within<0, 50>) {}
    RewardInfos Rewards() const override { return {RewardInfo::Coin(CoinCount())}; }

    SavedValue<int> CoinCount; // the day's
};

/// A box that can be opened once a day.
class RandomRewardTile final : public RewardTile
{
public:
    explicit RandomRewardTile(int order);
    RewardInfos Rewards() const override { return {Reward()}; }
    void OnArrive() override;
    void Reset() override;

    SavedValue<bool> IsClaimed;
    SavedValue<RewardInfo> Reward; // the day's; on his other phones coins, or they would find the box empty
    SavedValue<bool> IsSeenOpen;
};

class ChestRewardTile final : public RewardTile
{
public:
    RewardInfos Rewards() const override;
    void OnArrive() override;
    void Reset() override { IsClaimed = false; }

    SavedValue<bool> IsClaimed{"ChestRewardTile_IsClaimed", InCloud};
};

/// The ring of 28 tiles, with the day's gifts.
class DiceBoard final : public BoardGame::BoardGameController
{
public:
    static constexpr int TileCount = 28, ChestTile = 14;

    DiceBoard();

    ChestRewardTile& Chest() const { return *chest; }
    bool IsWalkToShow() const { return Token(0).TileCountToGo() > 0; }
    bool IsChestReached() const; // and the player has seen the figure come there
    int DistanceToChest() const;
    void FillForToday();

private:
    template <class Tile> std::vector<Tile*> All() const;

    Ref<ChestRewardTile> chest;
};

}
