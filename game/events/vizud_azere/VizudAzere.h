#pragma once

#include "game/events/common/SeasonEvent.h"

/// The book of spells, which every won level fills by a page. Who has all ten pages is a master: the wizard comes along to his levels,
/// until he loses one. The book then begins anew.
class VizudAzere final : public SeasonEvent
{
public:
    static constexpr int MaxWinStreakCount = 10;

    VizudAzere();
    static VizudAzere& Instance() { return Of<VizudAzere>("VizudAzere"); }

    SeasonPhase Phase() const override;
    bool IsActivated() const { return Season.LastBegun() > Season.LastSettled(); }
    bool IsMaster() const { return IsActivated() && PrevWinStreakCount() == MaxWinStreakCount; } // once he has seen the last page
    bool CanPlay() const; // the level at hand counts
    bool CanAnimIcon() const { return IsActivated() && PrevWinStreakCount() < CurrentWinStreakCount(); }

    // ---- in the frame that decides a level
    void OnClearLevel();
    void OnFailLevel();

    void OnEnterLevelPage(); // ends what is over, and begins what has come
    void ActivateMasterCharacterForce(); // a gift: it waits for the event
    void CheatForceWinStreak(int value);
    void TellStanding() const; // to the boosters and the board's help

    // ---- what is seen of it. The popup is one for all
    Task<> ShowDuePopups() override { return Task<>::Done(); }
    void OpenMainPopup() const override;
    void OpenStartPopup() const override { OpenMainPopup(); }
    void OnShownAnim(); // the icon, all that there is
    Task<> ShowNews();
    bool HasNewMaster() const; // whom the player has earned with his last win

    static constexpr auto Pages = Within<0, MaxWinStreakCount>;
    SavedValue<int> CurrentWinStreakCount{"VizudAzere_CurrentWinStreakCount", InCloud, 0, Pages};
    SavedValue<int> PrevWinStreakCount{"VizudAzere_PrevWinStreakCount", InCloud, 0, Pages}; // what the icon has shown

private:
    void Fill(int pages);
    void MakeMaster(bool isLate);

    SavedValue<bool> HasExposedPopup{"VizudAzere_HasExposedPopup", InCloud},
        HasExposedMasterPopup{"VizudAzere_HasExposedMasterPopup", InCloud};
    SavedValue<bool> HasMasterGift{"VizudAzere_HasMasterGift", InCloud}; // that came while there was no event
    SavedValue<int> WinStreakCountAfterActivated{"VizudAzere_WinStreakCountAfterActivated", OnPhone}; // as a master
};
