// Somebody enters the lobby once on each day of a year, closes whatever opens by itself, and on some days wins a level. He must always get
// through, and each event must come to him.
//
// As it stands he comes every second month; `./test --life` goes through the whole year. YEAR_LEVEL=35 makes a player who has cleared
// so many levels. Each visit is told with the seconds until he can play.

#include "engine/core/Calendar.h"
#include "game/app/SwitchSceneManager.h"
#include "game/events/common/SeasonEvent.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/lobby/entry_tasks/LevelPageEnterTask.h"
#include "game/lobby/LevelPage.h"
#include "game/ui/PopupUtility.h"
#include "sandbox/phone/Sheet.h"
#include "tests/GameTest.h"
#include "ui_framework/input_locks/ScreenLock.h"

#include <fmt/ranges.h>

namespace
{

using namespace Engine;

struct Visit
{
    DESCRIBE_RECORD(Visit, seconds, popups, openers)
    double seconds = 0; // from the first sight of the lobby until it can be touched
    std::vector<std::string> popups;
    std::vector<std::string> openers; // the entry steps that opened something
};

/// Whoever opens the game to play, and closes all that is in the way.
class Visitor : GameTest
{
public:
    Visit EnterTheLobby()
    {
        const long begun = Frame.Count;
        while (!CanPlay())
        {
            int looks = 0;
            WaitUntil([&] { return looks++ % 8 == 0 && (CanPlay() || Act()); });
            Step(4);
            if (Frame.Count > begun + 60 * 180) Shoot("failed_Year");
            if (Frame.Count > begun + 60 * 180)
                throw std::runtime_error(fmt::format("he never gets to play: {}", fmt::join(visit.popups, ", ")));
        }
        visit.seconds = double(Frame.Count - std::exchange(seenAt, -1)) / 60;
        return std::exchange(visit, {});
    }
    Visit WinALevel()
    {
        EnterLevel(LevelEpisodeData::NextLevelIndex());
        WinLevel();
        return EnterTheLobby();
    }

private:
    void TestBody() override {}

    static bool CanPlay()
    {
        return LevelPage::Instance && LevelPage::Instance->IsEnterProcessEnd() && PopupUtility::IsNoPopup() && CanTap("Start/Play");
    }

    bool Act()
    {
        if (Sandbox::Sheet::Front()) return TryTap("SheetPositive") || TryTap("SheetChoice0");
        if (SwitchSceneManager::SwitchSceneCount == 0 || SwitchSceneManager::OnLoading) return false;
        if (seenAt < 0 && SwitchSceneManager::IsInLobby()) seenAt = Frame.Count;
        if (Q7NModule::Core::IsScreenLocked()) return false;
        if (const auto popup = PopupUtility::CurrentPopup())
        {
            const auto step = LevelPageEnterTask::CurrentRunningTask;
            if (step && std::ranges::find(visit.openers, step->Name) == visit.openers.end()) visit.openers.push_back(step->Name);
            return Close(popup->GetName());
        }
        return LevelPage::Instance && !CanTap("Start/Play") && TryTap("HomeTab"); // a lesson has led him to another tab
    }

    bool Close(const std::string& popup)
    {
        if (visit.popups.empty() || visit.popups.back() != popup) visit.popups.push_back(popup);
        if (popup == "UITutorialPopup")
            for (const char* shown : {"DailyDiceQuestMainPopup/Throw", "TeamTab", "ChristmasEventIcon", "ChristmasEventMainPopup/Info"})
                if (TryTap(shown)) return true;
        if (popup == "DailyDiceQuestMainPopup" && TextOf("Throw/Count") != "0" && TryTap("DailyDiceQuestMainPopup/Throw")) return true;
        for (const char* way : {"Claim", "Ok", "Close", "Later", "NoThanks", "Skip", "Confirm", "Go", "Curtain", "Play"})
            if (TryTap(popup + "/" + way)) return true;
        if (++triesInVain % 10) return false;
        const std::vector<Node*> controls = WithinReach(); // an egg, a wheel, a chest
        if (controls.empty()) TapAt(Screen::Size() / 2);
        else TapAt(OnScreen(*controls[size_t(triesInVain / 10) % controls.size()]));
        return true;
    }

    static bool TryTap(const std::string& name) { return CanTap(name) && (Tap(name), true); }

    Visit visit;
    long seenAt = -1;
    int triesInVain = 0;
};

class Year : public GameTest
{
protected:
    Year()
    {
        OweDailyRewards();
        AllowOffers();
        AllowEvents();
        PrepareCleared(level);
    }
    const int level = std::getenv("YEAR_LEVEL") ? std::stoi(std::getenv("YEAR_LEVEL")) : 100;
    const int step = std::getenv("WHOLE_LIFE") ? 1 : 61;
};

constexpr std::array weekdays{"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};

TEST_F(Year, InTheLobby)
{
    const DateTime morning = DateTime(2027, 1, 1).AddHours(10);
    std::map<std::string, int> seen;
    for (int day = 0; day < 365 && !HasFailure(); day += step)
    {
        const bool winsALevel = day / step % 3 == 0;
        const DateTime date = morning.AddDays(day);
        Pass(date - Calendar::TrueUtcNow());
        const auto visits = Play([winsALevel]
        {
            Visitor visitor;
            std::vector<Visit> visits{visitor.EnterTheLobby()};
            if (winsALevel) visits.push_back(visitor.WinALevel());
            return visits;
        });
        fmt::print("{} {:02}-{:02}", weekdays[size_t(date.DayOfWeek())], date.Month(), date.Day());
        for (const Visit& visit : visits)
        {
            fmt::print("{:5.1f} s  {}\n{:9}", visit.seconds, fmt::join(visit.popups, ", "), "");
            for (const std::string& popup : visit.popups) ++seen[popup];
        }
        fmt::print("\n");
        // On most days two; on some, two events end.
        for (const Visit& visit : visits) EXPECT_LE(visit.openers.size(), 4u) << "he has come to play";
    }
    for (const auto& [popup, times] : seen) fmt::print("{:3} {}\n", times, popup);
    if (step > 1 || level < 100) return;
    const std::vector<std::string> seasonal = Prepare([morning]
    {
        std::vector<std::string> names;
        for (const SeasonEvent* const event : SeasonEvent::All())
            if (std::ranges::any_of(std::views::iota(0, 365),
                                    [&](int day) { return event->Season.Dates.At(morning.AddDays(day)).has_value(); }))
                names.push_back(event->Name == "Match3DEvent" ? "Match3DInfo" : event->Name);
        return names;
    });
    std::vector<std::string> events{"DailyDiceQuest", "HeroRush", "MerrikRace", "WinStreak"};
    events.insert(events.end(), seasonal.begin(), seasonal.end());
    for (const std::string& event : events)
        EXPECT_TRUE(std::ranges::any_of(seen, [&](const auto& popup) { return popup.first.starts_with(event); }))
            << event << " never comes";
}

}
