#pragma once

#include "game/events/common/LadderEvent.h"

/// A ladder event whose rewards wait in chests. The event's own screen counts up what the player has won, and he opens one chest after the
/// other. What is still closed when the season is over stays his: the screen comes once more, and whatever he then leaves is paid.
class ChestEvent : public LadderEvent
{
public:
    using LadderEvent::LadderEvent;

    int RewardReceivedCount() const { return std::min(Progress().PaidSteps(), int(Ladder().steps.size())); }
    int AvailableRewardCount() const { return std::max(Ladder().StepAt(Progress().Earned()) - RewardReceivedCount(), 0); } // closed ones
    const RewardInfos& NextChest() const { return Ladder().steps.at(size_t(RewardReceivedCount())).rewards; }
    bool HasNewChest = false; // one has filled, and since then he has neither looked at the event nor come back to the lobby
    virtual bool ReceiveReward(); // books what is in it, which is still to be shown; false when it cannot be opened
    bool IsComplete() const override { return LadderEvent::IsComplete() && RewardReceivedCount() == int(Ladder().steps.size()); }

    /// Settles a season that is over. False while its screen has a chest to show.
    bool SettleIfNothingIsOwed();
    void PayTheRest(); // of that season, without a screen; one that cannot be given stays owed

    Task<> ShowDuePopups() override;

    /// For pictures of the screens: a season in which he has won so much and opened so many.
    void Pretend(int earned, int opened, int counted, bool isOver);

protected:
    virtual Task<> ShowScreen() const = 0;
    virtual Task<> SayGoodbye() { return Task<>::Done(); } // after a season has been settled
    void PayFullSteps() final {}
};
