#pragma once

#include "game/events/common/SeasonEvent.h"

/// The magic show: on each weekday three levels with lives of their own. Who wins all three on one day gets the day's reward and a magic
/// wand. Ten wands are a treasure, and bring the next block of levels.
///
/// What a win earns is noted in its frame, as owed. It is paid when it is shown: after the level, or else in the lobby.
class DailyEvent final : public SeasonEvent
{
public:
    enum Weekday { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };
    static constexpr int LevelCountPerWeek = 3; // and weekday: one week's levels are played on one day
    static constexpr int WeekCount = 10; // wands that make a treasure
    static constexpr int LevelWeeks = 5, SeasonCount = 4; // of levels that there are; then they begin anew
    static DateTime EventStartDate() { return {2022, 10, 6}; }

    DailyEvent();
    static DailyEvent& Instance() { return Of<DailyEvent>("DailyEvent"); }

    // ---- the calendar
    /// Stands still from the start of a level until the lobby, so that what is won after midnight counts for the day on which it began.
    DateTime Today() const;
    Weekday DayOfWeek() const { return Weekday(Today().DayOfWeek()); }
    void HoldDay(DateTime day); // unless one is held already
    void LetTodayGo();
    TimeSpan RemainTime() const; // until the next day with levels; until midnight while there are some today

    SeasonPhase Phase() const override; // Settled once the day is won
    bool IsAvailableLevel() const; // he has cleared enough, whatever the day
    bool CanOpen() const { return Phase() == SeasonPhase::Running || Phase() == SeasonPhase::Settled; }

    // ---- today's levels
    int TodayClearCount() const;
    /// How far the player is in the levels of a weekday.
    struct PlayingRecord
    {
        DateTime lastPlayDate; // of any weekday's
        int weekIndex;
    };
    PlayingRecord PlayingOn(Weekday day) const { return {lastPlayDate(), WeekIndex(day)}; }
    bool IsClearToday() const { return TodayClearCount() == LevelCountPerWeek; }
    int NextLevelIndex() const; // its number among all levels of the event
    /// A level by its place, all from 0 on.
    struct Case
    {
        int seasonIndex;
        Weekday dayOfWeek;
        int weekIndex, levelIndex;
        int Number() const; // among all levels of the event
    };
    static std::vector<Case> GetCases(int seasonIndex); // all that a season may ask for
    std::string StageName() const; // of the next one, in the logs
    /// Once a day: three levels must be won on one day, so those of an unfinished day begin anew.
    void BeginDay();
    void BookWin();

    // ---- what it brings
    int MagicWandCount() const { return wands(); }
    static RewardInfos DayReward();
    static RewardInfos Treasure();
    bool OwesDayReward() const { return owedDays() > 0; }
    bool OwesTreasure() const { return owedTreasures() > 0; }
    bool PayDayReward(); // one that is owed; it is still to be shown
    bool PayTreasure();

    Task<> ShowDuePopups() override;
    void OpenMainPopup() const override;
    void OpenStartPopup() const override;

    SavedValue<bool> HasShownTutorial{"DailyEventTutorialShown", InCloud}; // or he has learned it on another phone

    /// Wands of those who played when each season had its own records. True only for the call that brings them over.
    bool IsUpdateUser();

    // ---- for testers, and pictures of the screens
    void Pretend(int clearsToday, int wandCount);
    void TestWin(); // also past the day's last level, to those of the weekday's next week
    void TestWands(int count) { wands = count; }
    void TestGetBeforeWand(); // as if he had played when each season had its own records

private:
    Weekday DayOfLevels() const { return std::clamp(DayOfWeek(), Monday, Friday); } // the nearest one on a weekend
    SavedValue<int>& CounterOfToday() { return clearCounters[size_t(DayOfLevels() - Monday)]; }
    int ClearCount(Weekday day) const { return clearCounters[size_t(day - Monday)](); }
    int WeekIndex(Weekday day) const;
    void CompleteSet();
    int WandsOfBefore() const;

    std::array<SavedValue<int>, 5> clearCounters{{{"DailyEventClear_Monday", OnPhone, 0, Within<0, 100000>},
                                                  {"DailyEventClear_Tuesday", OnPhone, 0, Within<0, 100000>},
                                                  {"DailyEventClear_Wednesday", OnPhone, 0, Within<0, 100000>},
                                                  {"DailyEventClear_Thursday", OnPhone, 0, Within<0, 100000>},
                                                  {"DailyEventClear_Friday", OnPhone, 0, Within<0, 100000>}}};
    SavedValue<DateTime> lastPlayDate{"DailyEvent_LastPlayDate", OnPhone}, lastOpenDate{"DailyEvent_LastOpenDate", OnPhone};
    SavedValue<DateTime> heldDay{"DailyEvent_DayOfLevel", OnPhone};
    SavedValue<int> season{"DailyEvent_SeasonIndex", OnPhone, 0, Within<0, 100000>};
    SavedValue<int> wands{"DailyEvent_MagicWand", InCloud, 0, Within<0, 1000>};
    SavedValue<int> owedDays{"DailyEvent_OwedDayRewards", InCloud, 0, Within<0, 100>};
    SavedValue<int> owedTreasures{"DailyEvent_OwedTreasures", InCloud, 0, Within<0, 100>};
    SavedValue<bool> hasBroughtWands{"UpdateUserDailyEventExecuted", OnPhone};
};
