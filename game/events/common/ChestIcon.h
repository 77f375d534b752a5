#pragma once

#include "game/events/common/ChestEvent.h"
#include "game/events/common/EventViews.h"
#include "game/ui/CountBadge.h"
#include "game/ui/gauges/ProgressView.h"

class IconArrival;

/// A ChestEvent at the edge of the lobby: how far the next chest is, and how many wait to be opened. Coming back from a level, the player
/// sees what he has won jump in.
class ChestIcon final : public EventIcon
{
    DESCRIBE(ChestIcon, EventIcon, open, gauge, waiting, badge, arrival, isSteady)

public:
    void Initialize() override;
    Task<> RedrawAsync() override;

    static Ptr<ChestIcon> Of(const ChestEvent& event); // shown or not

    /// Ends at once when there is nothing new, or no room for the icon.
    static Task<> ShowNewsOf(const ChestEvent& event);
    static bool HasNewsOf(const ChestEvent& event) { return event.IsShown() && event.ShownCount() < event.EarnedCount(); }

private:
    ChestEvent& Event() const { return SeasonEvent::Of<ChestEvent>(event); }
    void DrawWaiting(int shown);
    void Draw(int shown);
    Task<> Gain(int from, int to, int arriving);

    Weak<Node> open; // all that a locked one does not show
    Weak<ProgressView> gauge;
    Weak<Node> waiting; // "Open!", in place of the gauge while a chest is new; later the badge tells of it
    Weak<CountBadge> badge;
    Weak<IconArrival> arrival;
    /// The whole gauge takes a second to fill, and stops at a full chest, which is news. Else any part of it takes half of one, and it goes
    /// on with the next chest.
    bool isSteady = false;
    bool isMoving = false;
};
