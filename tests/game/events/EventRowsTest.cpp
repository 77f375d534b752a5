/*
 * Puts the rows of three events into the lobby's page by hand and compares what they show, and
 * which popup they lead to, with what the date and the player's progress call for. The first test
 * runs a table of days and cleared levels and reads the marks on the rows. The second taps the
 * rows open one after another. Both set the clock and the progress before Play, because the rows
 * are drawn from that state.
 */
#include "engine/core/Calendar.h"
#include "engine/drawing/Canvas.h"
#include "engine/scene/Template.h"
#include "game/lobby/event_tab/spare/EventItem.h"
#include "game/ui/PopupUtility.h"
#include "tests/GameTest.h"

namespace
{

using namespace Engine;

/// Each row, what opens from it, and what it shows: on a Friday to a player who may enter, on a Monday or Saturday, and to a beginner.
struct EventRows : GameTest
{
    EventRows() { AllowEvents({"UltimateSundae", "WinStreak", "DailyEvent"}); }

    static void Make(const char* row)
    {
        WaitForLobby();
        Template::Named(row)->Make(WaitFor("LevelPage").GetBelow<Canvas>(true)->GetNode())->Get<EventItem>()->Redraw();
    }
    static std::string Shown(const std::string& row)
    {
        // The names of the visible parts are joined, so an empty result means that none is shown,
        // and two at once, as in "TimerPause", fail the comparison too.
        std::string shown;
        for (const char* part : {"Timer", "Pause", "Locked"})
            if (IsShown(row + "/" + part)) shown += part;
        return shown;
    }
};

TEST_F(EventRows, SayWhetherOneMayEnter)
{
    const struct
    {
        DateTime day;
        int cleared;
        const char *sundae, *streak, *show;
    } cases[] = {{DateTime(2024, 6, 7, 12), 40, "Timer", "", "Timer"},
                 {DateTime(2024, 6, 8, 12), 40, "Timer", "", "Pause"},
                 {DateTime(2024, 6, 10, 12), 40, "Pause", "", "Timer"},
                 {DateTime(2024, 6, 7, 12), 10, "Locked", "Locked", "Locked"}};
    for (const auto& each : cases)
    {
        // The name takes the day and the progress, "7-40" and "7-10", since the day alone would
        // give the first and the last case the same phone.
        UsePhone(fmt::format("{}-{}", each.day.Day(), each.cleared));
        Calendar::FollowFrames(each.day);
        PrepareCleared(each.cleared);
        Play([&]
        {
            for (const char* row : {"UltimateSundaeEventItem", "WinStreakEventItem", "DailyEventItem"}) Make(row);
            EXPECT_EQ(Shown("UltimateSundaeEventItem"), each.sundae);
            EXPECT_EQ(Shown("WinStreakEventItem"), each.streak);
            EXPECT_EQ(Shown("DailyEventItem"), each.show);
        });
    }
}

TEST_F(EventRows, LeadIn)
{
    Calendar::FollowFrames(DateTime(2024, 6, 7, 12));
    PrepareCleared(40);
    Play([]
    {
        for (const auto& [row, popup] :
             {std::pair("UltimateSundaeEventItem", "UltimateSundaePopup"), std::pair("WinStreakEventItem", "WinStreakPopup"),
              std::pair("DailyEventItem", "DailyEventMainPopup")})
        {
            Make(row);
            Step(2);
            Shoot(std::string("events/row_") + row);
            Tap(std::string(row) + "/Open");
            WaitFor(popup);
            PopupUtility::CloseAll();
            // The row goes before the next is made, so the page holds one row at a time.
            Find(row)->Destroy();
        }
    });
}

}
