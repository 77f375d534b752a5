#pragma once

#include "game/data/SavedValue.h"

/// What is stored of the ticket events. One record serves them all, since only one is played at a time. It travels with what the player
/// owns, or each of his phones would bring all presents again.
struct AnniversaryEventRecorder
{
    static inline SavedValue<std::string> EventName{"AnniversaryEventEventNameKey", InCloud}; // the one that is played
    static inline SavedValue<std::string> StartedEventName{"AnniversaryEventStartedEventName", InCloud}, // with its year
        CompletedEventName{"AnniversaryEventCompletedEventName", InCloud};
    static inline SavedValue<int> RewardReceiveCount{"AnniversaryEventLastRewardedIndex", InCloud, 0, Within<0, 1000>};
    /// Tickets that are not paid into a present yet, and how many of them the player has seen counted.
    static inline SavedValue<int> TicketCount{"AnniversaryEventTicketCountKey", InCloud, 0, Within<0, INT_MAX / 2>},
        LastConfirmedTicketCount{"AnniversaryEventLastConfirmedTicketCountKey", InCloud, 0, Within<0, INT_MAX / 2>};
    static inline SavedValue<bool> IsTutorialPlayed{"AnniversaryEventTutorialPlayed", InCloud}; // once in the player's life

    static std::string StartEventId(const std::string& event, int year) { return fmt::format("{}_Start_{}", event, year); }
    static std::string CompleteEventId(const std::string& event, int year) { return fmt::format("{}_End_{}", event, year); }

    static void StartEvent(const std::string& event, int year)
    {
        StartedEventName = StartEventId(event, year);
        EventName = event;
        RewardReceiveCount = 0;
        TicketCount = 0;
    }
    static void EndEvent(int year)
    {
        CompletedEventName = CompleteEventId(EventName(), year);
        LeaveEvent();
    }
    static void LeaveEvent()
    {
        EventName = "";
        RewardReceiveCount = 0;
        TicketCount = 0;
        LastConfirmedTicketCount = 0;
    }
    static void ClearData()
    {
        LeaveEvent();
        CompletedEventName = "";
        StartedEventName = "";
        IsTutorialPlayed = false;
    }
};
