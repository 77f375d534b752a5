// What testers can do on the magician's stage.

#include "game/data/Define.h"
#include "game/events/daily_event/DailyEventMainPopup.h"
#include "game/Prelude.h"
#include "platform/time/ServerTime.h"

/// Their buttons, folded away behind one. Nobody else sees any of them.
class DailyEventCheatObject final : public Component
{
    DESCRIBE(DailyEventCheatObject, Component, showBtn, hideObjects, OnClickShow, OnClickHide, TestMagic, OnClickNextDay, OnClickClear,
             OnClickResetDayOfWeek, OnClickClearAll)

public:
    void OnClickShow() { Fold(false); }
    void OnClickHide() { Fold(true); }

    // Only prepares the old records. They are brought over when the lobby's entry step next calls
    // IsUpdateUser, so the stage is not redrawn here.
    void TestMagic()
    {
        if (Define::IsTesting()) DailyEvent::Instance().TestGetBeforeWand();
    }
    void OnClickNextDay()
    {
        using Q7NModule::TimeUtility::ClientTime;
        constexpr int secondsADay = 24 * 60 * 60;
        // Adds to the jump already made, so each tap moves the clock one more day.
        ChangeAndShow(false, [](DailyEvent&) { ClientTime::SetJumpSec(ClientTime::JumpSec() + secondsADay); });
    }
    void OnClickClear()
    {
        ChangeAndShow(true, [](DailyEvent& event) { event.TestWin(); });
    }
    void OnClickResetDayOfWeek()
    {
        // Clears the weekday's whole count, earlier weeks included, and keeps the wands.
        ChangeAndShow(false, [](DailyEvent& event) { event.Pretend(0, event.MagicWandCount()); });
    }
    void OnClickClearAll()
    {
        // Leaves nine wands, so the next day won brings the tenth and with it the treasure.
        ChangeAndShow(true, [](DailyEvent& event) { event.TestWands(DailyEvent::WeekCount - 1); });
    }

protected:
    void OnEnabled() override { Refresh(); }

private:
    void Fold(bool isIt)
    {
        isShow = !isIt;
        Refresh();
    }

    void Refresh()
    {
        // Test mode is asked at each refresh, so outside it both the buttons and the one that
        // unfolds them stay hidden.
        for (const Weak<Node>& object : hideObjects) object->SetActive(Define::IsTesting() && isShow);
        showBtn->SetActive(Define::IsTesting() && !isShow);
    }

    void ChangeAndShow(bool afterWin, const std::function<void(DailyEvent&)>& change)
    {
        auto* const stage = GetNode().GetAbove<DailyEventMainPopup>();
        DailyEvent& event = DailyEvent::Instance();
        // Checked before the change is made, so that nothing is altered while the stage is not at
        // rest.
        if (!Define::IsTesting() || !stage->IsAtRest()) return;
        change(event);
        // The two differ when a level's day is still held and the clock has moved past it.
        if (event.Today() == PlayerPrefsHelper::Today()) stage->ShowAgain(afterWin);
        else stage->Close(); // after a level the next day begins in the lobby
    }

    Weak<Node> showBtn;
    std::vector<Weak<Node>> hideObjects;
    bool isShow = false;
};

REGISTER(DailyEventCheatObject)
