#pragma once

#include "engine/core/Cancellation.h"
#include "game/lobby/LobbyParts.h"
#include "game/lobby/TabTypes.h"

/// The lobby for whoever lives in it: what he hears of it, and where it takes the player. Its page, which knows all that is here, is
/// LevelPage; nobody else needs to. See docs/lobby.md.
class Lobby
{
public:
    [[clang::no_destroy]] static inline Weak<Lobby> Instance; // none while another page is shown

    static inline int EnterCount = 0; // since the program started, with those in place

    /// Is cancelled when the present entry ends: the lobby is left or drawn anew.
    static Cancellation::Token WhileEntered() { return CancellationTokenSource.GetToken(); }

    // ---- what is heard of each entry, in this order
    static inline OrderedList<void()> BeforeSetup; // those who keep days and dates; none needs another
    enum class Setup { Seasons, Views }; // who begins and ends with the date; who shows how things stand
    static inline OrderedList<void(), Setup> AfterSetup;
    static inline OrderedList<void()> BeforeSideBar;
    static inline OrderedList<void()> AfterEntrySteps; // unless the entry was cut short
    static inline OrderedList<void()> Leaving; // also when it is drawn anew

    static inline OrderedList<void(), Setup> DayChanged; // while it is drawn anew for that day
    /// Once the entry steps are over. After an answer of true this lobby asks no more.
    static inline OrderedList<bool()> NewHour;
    static inline OrderedList<void()> GainedFocus;

    static inline LobbyParts TopBarParts; // each has its own anchor and place

    // ---- how it stands
    virtual bool IsEnterProcessEnd() const = 0; // nothing more opens by itself, and the player can touch it
    virtual Q7NModule::TabType CurrentTabType() const = 0;

    // ---- where it takes the player
    virtual void GoToTab(Q7NModule::TabType type) = 0;
    void GoToHome() { GoToTab(CustomTabType::Home); }
    void GoToStore() { GoToTab(CustomTabType::Shop); }
    void GoToTeamTab() { GoToTab(CustomTabType::Team); }
    virtual Task<> RequestHeart() = 0; // of his team

    // ---- in place
    virtual void Redraw() = 0;
    virtual Task<> RedrawAfterProcessing() = 0; // once nothing opens by itself any more, and no popup is open

protected:
    ~Lobby() = default;

    [[clang::no_destroy]] static inline Cancellation CancellationTokenSource;
};
