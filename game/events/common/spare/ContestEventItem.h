#pragma once

#include "game/events/common/Contest.h"
#include "game/lobby/event_tab/spare/EventItem.h"

namespace Custom
{

/// The button through which a list of events leads into it. Each derives a class, since the list remembers its last click by that name.
class ContestEventItem : public EventItem
{
    DESCRIBE(ContestEventItem, EventItem, contest, lockedObject)

public:
    int UnlockLevel() const override { return Ours().UnlockLevel; }
    bool IsAvailable() const override { return Ours().HasTile() && IsAvailableLevel(); }
    void Redraw() override;
    void OnClickOpen() override;

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    Contest& Ours() const { return Contest::Of(contest); }

private:
    std::string contest;
    Weak<Node> lockedObject;
};

}
