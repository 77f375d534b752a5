#include "game/events/vizud_azere/VizudAzereViews.h"

#include "engine/core/Clock.h"
#include "game/analytics/NamedFailure.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/events/common/LadderEvent.h"
#include "game/events/vizud_azere/VizudAzere.h"
#include "game/flow/level_popups/fail_info/FailInfo.h"
#include "game/levels/PlayerInfo.h"
#include "game/lobby/entry_tasks/IconGainAnimations.h"
#include "game/lobby/event_tab/TabEvent.h"
#include "game/lobby/NextToPlay.h"
#include "game/lobby/side_bar/SideBarController.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/EventLocks.h"

static constexpr int AllPages = VizudAzere::MaxWinStreakCount;

/// It leads the tiles of its size, and is there whatever the date.
class VizudAzereEventWidget final : public EventTile
{
    DESCRIBE(VizudAzereEventWidget, EventTile)

public:
    bool CanShow() const override { return SeasonRecord::MayRun(VizudAzere::Instance().Name); }
    int OrderWhenAvailable() const override { return std::numeric_limits<int>::min(); }
    void OpenWhenUnlock() override
    {
        PopupUtility::Show<VizudAzerePopup>({}, [](bool wantsToPlay)
        {
            if (wantsToPlay) NextToPlay::ShowReadyPopupAtIcon();
        });
    }
    void OpenWhenLock() override { OpenWhenUnlock(); }
};

REGISTER(VizudAzereIcon)
REGISTER(VizudAzereEventWidget)
REGISTER(VizudAzerePopup)
REGISTER(VizudAzereTutorialPopup)

static const ListEntry hasIcon(SideBarController::Icons, 10, [] { return "VizudAzereIcon"; });
static const ListEntry hasTile(TabEvent::Widgets, 52, [] { return "VizudAzereEventWidget"; });
static const ListEntry showsNewPages(IconGainAnimations::Icons, 10, [](Ref<IconGainAnimations> run) -> Task<bool>
{
    if (!VizudAzere::Instance().CanAnimIcon()) co_return false;
    const Ptr<VizudAzereIcon> icon = SideBarController::GetIcon<VizudAzereIcon>();
    if (!Assertion::Check(bool(icon), "(ShowIconGainAnim) vizudAzereIcon is null!")) co_return true;
    if (icon->GetNode().IsActive()) co_await run->Await(NameFailure("VizudAzereIcon.Anim : ", icon->Anim()));
    else VizudAzere::Instance().OnShownAnim(); // its column had no room for it
    co_return false;
});

// ---- the icon

void VizudAzereIcon::ShowBook(bool isOpen)
{
    closedBook->SetActive(!isOpen);
    openBook->SetActive(isOpen);
    fullBar->SetActive(isOpen);
    fullBarText->SetText(fmt::format("{0}/{0}", AllPages));
}

Task<> VizudAzereIcon::RedrawAsync()
{
    if (isAnim) co_return;
    co_await EventIcon::RedrawAsync();
    if (!IsAlive() || isAnim) co_return;
    const VizudAzere& event = VizudAzere::Instance();
    page->SetActive(false);
    gauge->GetNode().SetActive(!CanShowLockIcon());
    gauge->UpdateGauge(event.PrevWinStreakCount(), AllPages, true).Start();
    ShowBook(event.IsMaster());
    LogHelper::SendVerboseLog("VizudAzereIcon.RedrawAsync");
}

Task<> VizudAzereIcon::Anim()
{
    VizudAzere& event = VizudAzere::Instance();
    isAnim = true;
    co_await AnimCollect();
    AnimScaleUpDown().Start();
    event.OnShownAnim();
    co_await gauge->UpdateGauge(event.PrevWinStreakCount(), AllPages);
    if (event.IsMaster())
    {
        SimpleSound::Play("star_progress");
        ShowBook(true);
        co_await AnimScaleUpDown();
    }
    isAnim = false;
    LogHelper::SendVerboseLog("VizudAzereIcon.Anim");
}

Task<> VizudAzereIcon::AnimCollect()
{
    page->SetActive(true);
    page->SetLocalPosition(start);
    page->SetScale(0);
    co_await Sequence::Make()
        .Append(ScaleTo(*page, 1, 0.2f).SetEase(EaseKind::OutBack))
        .Append(JumpLocalTo(*page, {}, 60, 0.45f))
        .Join(RotateTo(*page, 360, 0.45f))
        .SetTarget(*this)
        .Ended();
    page->SetActive(false);
    SimpleSound::Play("coin_appear");
    VibrationHelper::VibrateLevel2();
}

/// Nobody waits for the way back.
Task<> VizudAzereIcon::AnimScaleUpDown()
{
    constexpr float up = 0.1f;
    EffectHandler::CreateEffect("AppearIcon", &GetNode(), GetNode().Position());
    Sequence::Make().Append(ScaleTo(GetNode(), 1.1f, up)).Append(ScaleTo(GetNode(), 1, 0.3f).SetEase(EaseKind::OutBack)).SetTarget(*this);
    co_await Frame.Delay(up);
}

// ---- the popup

auto VizudAzerePopup::Samples() const -> std::vector<Sample>
{
    const auto after = [](int levels, int pages)
    {
        return Sample({}, [levels, pages]
        {
            if (SeasonRecord::OnlyEvents) SeasonRecord::OnlyEvents->insert("VizudAzere");
            Custom::PlayerInfo::SetHighestClear(levels);
            VizudAzere::Instance().OnEnterLevelPage();
            VizudAzere::Instance().CheatForceWinStreak(pages);
        });
    };
    return {after(50, 0), after(100, 0), after(107, 7), after(110, 10)};
}

void VizudAzerePopup::OnWillEnter()
{
    const VizudAzere& event = VizudAzere::Instance();
    const bool isMaster = event.IsMaster(), isLocked = event.Phase() == SeasonPhase::Locked;
    SimpleSound::Play(isMaster ? "candy_spell_main_popup" : "popup");
    gauge->UpdateGauge(event.CurrentWinStreakCount(), AllPages, true).Start();
    description->SetText(isMaster ? Localized("CANDY_SPELL_POPUP_WHEN_ACTIVATED")
                                  : Localized("CANDY_SPELL_POPUP_WHEN_NOT_ACTIVATED", AllPages));
    for (const Weak<Node>& part : collecting) part->SetActive(!isMaster);
    for (const Weak<Node>& part : master) part->SetActive(isMaster);
    for (size_t i = 0; i < pages.size(); ++i) pages[i]->SetActive(int(i) < event.CurrentWinStreakCount());
    okButton->SetActive(!isLocked);
    lockButton->SetActive(isLocked, event.UnlockLevel);
}

void VizudAzerePopup::OnDidLeave() { SimpleSound::Play("popup"); }

void VizudAzerePopup::OnClickInfo() { PopupUtility::Show<VizudAzereTutorialPopup>(); }

void VizudAzerePopup::OnClickPlay() { Close(true); }

void VizudAzereTutorialPopup::OnWillEnter()
{
    description1->SetText(Localized("Beat {0} levels!", AllPages));
    SequentialTutorialPopup::OnWillEnter();
}

// ---- what a loss means for it

namespace
{

bool IsFilling() { return VizudAzere::Instance().CanPlay() && !VizudAzere::Instance().IsMaster(); }

class VizudAzereFailInfo : public FailInfo
{
    DESCRIBE(VizudAzereFailInfo, FailInfo)

public:
    bool CanShow() const override { return IsFilling(); }
};

/// This level would have been the last page.
class VizudAzereFailInfoAdditional final : public FailInfo
{
    DESCRIBE(VizudAzereFailInfoAdditional, FailInfo, gauge)

public:
    bool CanShow() const override { return IsFilling() && VizudAzere::Instance().CurrentWinStreakCount() == AllPages - 1; }
    void Redraw() override
    {
        if (Assertion::Check(bool(gauge), "VizudAzere.VizudAzereFailInfoAdditional.Redraw.gauge is null"))
            gauge->UpdateGauge(AllPages, AllPages, true).Start();
    }

private:
    Weak<GaugeWithText> gauge;
};

/// The wizard leaves who loses.
class VizudAzereMasterFailInfo final : public FailInfo
{
    DESCRIBE(VizudAzereMasterFailInfo, FailInfo)

public:
    bool CanShow() const override { return VizudAzere::Instance().CanPlay() && VizudAzere::Instance().IsMaster(); }
    bool IsLastWord() const override { return true; }
};

/// The page, and the fuel that the level has brought for the flight.
class ZurIvoreAndVizudAzereFailInfo final : public FailInfo
{
    DESCRIBE(ZurIvoreAndVizudAzereFailInfo, FailInfo, zurIvoreCountText)

public:
    bool CanShow() const override
    {
        const auto* flight = Flight();
        return IsFilling() && flight && flight->CanEarn() && flight->CollectedInLevel() > 0;
    }
    void Redraw() override { zurIvoreCountText->SetText(std::to_string(Flight()->CollectedInLevel())); }

private:
    static const LadderEvent* Flight()
    {
        for (const SeasonEvent* const other : SeasonEvent::All())
            if (other->Name == "ZurIvore") return dynamic_cast<const LadderEvent*>(other);
        return nullptr;
    }

    Weak<Text> zurIvoreCountText;
};

REGISTER(VizudAzereFailInfo)
REGISTER(VizudAzereFailInfoAdditional)
REGISTER(VizudAzereMasterFailInfo)
REGISTER(ZurIvoreAndVizudAzereFailInfo)

const ListEntry warnsOfPage(FailInfo::Lines, FailInfoOrder::VizudAzere, [] { return "VizudAzereFailInfo"; });
const ListEntry warnsOfLastPage(FailInfo::AdditionalLines, FailInfoOrder::VizudAzere, [] { return "VizudAzereFailInfoAdditional"; });
const ListEntry warnsOfMaster(FailInfo::Lines, FailInfoOrder::VizudAzereMaster, [] { return "VizudAzereMasterFailInfo"; });
const ListEntry warnsOfBoth(FailInfo::Lines, FailInfoOrder::ZurIvoreAndVizudAzere, [] { return "ZurIvoreAndVizudAzereFailInfo"; });

}
