/*
 * Runs the buttons that choose boosters for the coming level. The choice itself lives in
 * BoosterHelper; each button derives a status from it, from the unlimited time and from the
 * wallet, and switches its badges to match. A countdown started in OnCreated withdraws the
 * automatic choice when unlimited time ends and redraws the button.
 */
#include "game/boosters/buttons/ReadyBoosterHandler.h"

#include "game/boosters/BoosterHelper.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "game/Prelude.h"

REGISTER(ReadyBoosterHandler)

bool ReadyBoosterHandler::IsBoosterSelected() const
{
    return BoosterHelper::IsReadyBoosterSelected(BoosterExtension::ToBoosterIndex(boosterType));
}

void ReadyBoosterHandler::Select() { BoosterHelper::SelectReadyBooster(BoosterExtension::ToBoosterIndex(boosterType)); }

void ReadyBoosterHandler::OnClickBooster()
{
    // While its time is unlimited the booster is already chosen, so a tap neither deselects it nor
    // offers a purchase.
    if (!BoosterItem() || BoosterHelper::IsInfiniteTime(boosterType)) return;
    SimpleSound::Play("button_click");
    VibrationHelper::VibrateLevel2();
    if (!IsUnlocked()) ShowUnlockInfo();
    else if (IsBoosterSelected()) BoosterHelper::UnselectReadyBooster(BoosterExtension::ToBoosterIndex(boosterType));
    else if (IsUsable()) Select();
    else OfferPurchase();
    UpdateBooster();
}

// ---- its looks

auto ReadyBoosterHandler::CurrentStatus() const -> DRAW_TYPE
{
    // The first match wins. Unlimited time therefore hides both a lock and a selection, and
    // usability is asked only when nothing else applies.
    if (BoosterHelper::IsInfiniteTime(boosterType)) return DRAW_TYPE::INFINITE;
    if (!IsUnlocked()) return DRAW_TYPE::LOCKED;
    if (IsBoosterSelected()) return DRAW_TYPE::SELECTED;
    return IsUsable() ? DRAW_TYPE::AVAILABLE_COUNT : DRAW_TYPE::AVAILABLE_PLUS;
}

void ReadyBoosterHandler::UpdateBoosterStatus()
{
    if (!BoosterItem()) return;
    countText->SetText(std::to_string(BoosterItem()->count));
    status = CurrentStatus();
    // On the level that brings it he may take one that he does not own. A 0 would tell him that there is none.
    const bool isFree = status == DRAW_TYPE::AVAILABLE_COUNT && BoosterItem()->count == 0;
    availableRoot->SetActive(status == DRAW_TYPE::AVAILABLE_COUNT && !isFree);
    freeRoot->SetActive(isFree);
    unavailableRoot->SetActive(status == DRAW_TYPE::AVAILABLE_PLUS);
    selectedRoot->SetActive(status == DRAW_TYPE::SELECTED);
    LockedRoot->SetActive(status == DRAW_TYPE::LOCKED);
    infinityRoot->SetActive(status == DRAW_TYPE::INFINITE);
    boosterSprite->SetAlpha(status == DRAW_TYPE::LOCKED ? 0.5f : 1);
}

void ReadyBoosterHandler::UpdateBoosterSelection()
{
    const bool isSelected = IsBoosterSelected();
    // During unlimited time the background still shows the choice, but the selected mark gives way
    // to the infinity badge.
    selectedRoot->SetActive(isSelected && !BoosterHelper::IsInfiniteTime(boosterType));
    buttonImage->SetSprite(isSelected ? readySelectedBackground : IsUnlocked() ? readyNormalBackground : readyLockedBackground);
}

void ReadyBoosterHandler::OnEndTutorial()
{
    UpdateBooster();
    gainParticle->Play();
}

void ReadyBoosterHandler::SetOverrideElements(SortingLayer layer, int order)
{
    for (const Weak<SortingGroup>& group : particleGroups) group->SetSorting(layer, order);
    for (const Weak<Canvas>& canvas : frontParticleCanvases)
    {
        canvas->SetOverrideSorting(true);
        // Canvases go one step above the particles: with order 10, the groups sort at 10 and the
        // canvases at 11.
        canvas->SetSorting(layer, order + 1);
    }
}

// ---- the countdown of an unlimited time

void ReadyBoosterHandler::OnCreated()
{
    BoosterHandler::OnCreated();
    // The remaining time is passed as a function, so time added later can be read by the running
    // countdown.
    infiniteTimer->CountDown([this] { return BoosterHelper::GetInfiniteBoosterRemainTime(boosterType); }, InfiniteTimeText);
    infiniteTimer->OnFinished.Add(*this, [this]
    {
        // The choice must be withdrawn before the redraw, or the button would still show it as
        // selected.
        BoosterHelper::UnselectInfiniteBooster(boosterType);
        UpdateBooster();
    });
}

std::string ReadyBoosterHandler::InfiniteTimeText(TimeSpan remaining)
{
    const int hours = int(remaining.TotalHours());
    // Both limits are strict: exactly 100 hours gives "100h 00m" and exactly one hour gives
    // "60:00", while 90 minutes gives "1h 30m" and 59 minutes 5 seconds gives "59:05".
    if (remaining.TotalHours() > 100) return fmt::format("{:02}h", hours);
    if (remaining.TotalHours() > 1) return fmt::format("{}h {:02}m", hours, remaining.Minutes());
    return fmt::format("{:02}:{:02}", int(remaining.TotalMinutes()), remaining.Seconds());
}
