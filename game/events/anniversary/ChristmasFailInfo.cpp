// What giving up a level would cost in tickets. Where another event has collected something too, one line tells of both.

#include "engine/text/Text.h"
#include "game/events/anniversary/AnniversaryEvent.h"
#include "game/flow/level_popups/fail_info/FailInfo.h"
#include "game/play/InGameEvents.h"
#include "game/ui/gauges/ProgressView.h"

namespace
{

const AnniversaryEvent& Event() { return AnniversaryEvent::Played(); }

/// What the hooks of the running events have counted in this level.
int CollectedFor(const std::string& hook) { return Custom::InGameEventController::SavePlaying().CollectCount(hook); }

class ChristmasFailInfo : public FailInfo
{
    DESCRIBE(ChristmasFailInfo, FailInfo, tickets, with, others)

public:
    bool CanShow() const override { return CollectedFor("Anniversary") > 0 && (with.empty() || CostsOthers()); }
    void Redraw() override
    {
        tickets->SetText(std::to_string(CollectedFor("Anniversary")));
        if (others) others->SetText(std::to_string(CollectedFor(with)));
    }

private:
    /// The other event may have ended since the level began, and then takes nothing more.
    bool CostsOthers() const { return CollectedFor(with) > 0 && LadderClimb::Of(with).CanEarn(); }

    std::string with; // the other event, whose hook has the same name
    Weak<Text> tickets, others;
};

/// With these tickets the next present could have been opened.
class ChristmasFailInfoAdditional final : public FailInfo
{
    DESCRIBE(ChristmasFailInfoAdditional, FailInfo, gauge, boxes)

public:
    bool CanShow() const override
    {
        return CollectedFor("Anniversary") > 0 && Event().RewardReceivedCount() < int(Event().Ladder().steps.size()) && Tickets() >= Goal();
    }
    void Redraw() override
    {
        gauge->UpdateBarAsync(std::min(Tickets(), Goal()), Goal(), 0).Start();
        for (size_t step = 0; step < boxes.size(); ++step) boxes[step]->SetActive(int(step) == Event().RewardReceivedCount());
    }

private:
    static int Tickets() { return Event().TicketCount() + CollectedFor("Anniversary"); }
    static int Goal() { return Event().Ladder().GetTier(Event().RewardReceivedCount()).goal; }

    Weak<ProgressView> gauge;
    std::vector<Weak<Node>> boxes; // one for each present
};

REGISTER(ChristmasFailInfo)
REGISTER(ChristmasFailInfoAdditional)

const ListEntry warnsOfTickets(FailInfo::Lines, FailInfoOrder::Christmas, [] { return "ChristmasFailInfo"; });
const ListEntry warnsOfTicketsAndFuel(FailInfo::Lines, FailInfoOrder::ZurIvoreAndChristmas, [] { return "ZurIvoreAndChristmasFailInfo"; });
const ListEntry warnsOfTicketsAndTrophies(FailInfo::Lines, FailInfoOrder::MarshmallowCupAndChristmas,
                                          [] { return "MarshmallowCupAndChristmasFailInfo"; });
const ListEntry warnsOfPresent(FailInfo::AdditionalLines, FailInfoOrder::Christmas, [] { return "ChristmasFailInfoAdditional"; });

}
