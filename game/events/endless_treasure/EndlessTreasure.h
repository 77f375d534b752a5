#pragma once

#include "game/events/common/SeasonEvent.h"

/// Twice a month, from the first and from the third Monday on, gifts lie along a trail for a week. The player takes one after the other;
/// some are sold. After the opening ones the others come again and again.
class EndlessTreasure final : public SeasonEvent
{
public:
    struct Gift
    {
        DESCRIBE_RECORD(Gift, shopItemId, isBox, rewards)
        std::string shopItemId; // empty for a free one
        bool isBox = false; // which does not show what is in it
        RewardInfos rewards;

        bool IsSold() const { return !shopItemId.empty(); }
        Q7NPlatform::Store::ShopItem ShopItem() const; // of a sold one, with these rewards
    };

    EndlessTreasure();
    static EndlessTreasure& Instance() { return Of<EndlessTreasure>("EndlessTreasure"); }

    SeasonPhase Phase() const override;
    int GetReceivedCount() const { return receivedCount(); }
    Gift GetReward(int index) const;
    int CountOfNews() const; // free gifts that the player has not yet seen in reach, six at most

    Event<int> OnReceive; // this one, before the next can be reached
    bool TakeFreeGift(); // the next one; what was in it is still to be shown
    void OnBought(std::string_view shopItemId); // it may arrive when another gift is next
    void TryResetSeasonIndex();

    // ---- only for makers; between two trails nothing changes
    void ResetReceived();
    void SetReceived(); // the next gift, without what is in it
    /// A table of the gifts that repeat takes the place of those that ship, until the program ends. Each row has the counts of nine items
    /// and a shop id. The whole is written beside the table, as assets/EndlessTreasureRewardContainer.json has it. A row that is too short
    /// throws, and all stays as it was. It says what it has done.
    std::string Import(const std::string& csvFile);

    void OpenMainPopup() const override;
    void OpenStartPopup() const override { OpenMainPopup(); }
    Task<> ShowDuePopups() override; // once in the player's life

    /// So many had been received when the player last opened the trail.
    SavedValue<int> LastShownRewardIndex{"LastShownRewardIndex", OnPhone, -1};

private:
    struct Table
    {
        DESCRIBE_RECORD(Table, notRepeatRewards, repeatRewards)
        std::vector<Gift> notRepeatRewards, repeatRewards;
    };
    static Table& Gifts();
    bool IsSeason() const;

    SavedValue<int> onGoingSeason{"EndlessTreasure_OnGoingSeasonIndex", InCloud, -1};
    SavedValue<int> receivedCount{"EndlessTreasure_ReceivedCount", InCloud, 0, Within<0, INT_MAX / 2>};
};
