/*
 * Looks in each update for a press on the play button during the entry, runs time three times as
 * fast from then on, and clicks play once when the entry has ended. A popup that is more than a
 * gain animation, or the component being disabled, takes the wish back.
 */
#include "game/lobby/episodes/EagerPlay.h"

#include "engine/drawing/DrawList.h"
#include "engine/input/Input.h"
#include "engine/input/SecondTap.h"
#include "game/data/SimpleSound.h"
#include "game/lobby/episodes/LevelEpisodeView.h"
#include "game/lobby/Lobby.h"
#include "game/rewards/GainItemAnimatePopup.h"

REGISTER(EagerPlay)

void EagerPlay::OnUpdate()
{
    if (!Lobby::Instance) return;
    if (Lobby::Instance->IsEnterProcessEnd())
    {
        if (!isEager) return;
        // Cleared before the click, so that the next update does not click again and the next
        // popup opens at normal speed.
        SetEager(false);
        if (PopupUtility::IsNoPopup()) GetNode().GetAbove<LevelEpisodeView>()->OnClickPlay();
        return;
    }
    const auto popup = PopupUtility::CurrentPopup();
    const bool isAsked = popup && !dynamic_cast<GainItemAnimatePopup*>(popup.Get());
    if (isAsked) SetEager(false);
    else if (!isEager && Input::IsAnyDown() && IsUnderFinger())
    {
        SimpleSound::Play("button_click");
        SetEager(true);
    }
}

/// Whatever lies over the button: the screen is locked meanwhile. A popup's own button may have been there until now.
bool EagerPlay::IsUnderFinger() const
{
    if (IsSecondTap(Input::Pointer())) return false;
    return std::ranges::any_of(TouchablesAt(Input::Pointer()), [this](const Renderer* seen) { return seen->GetNode().IsBelow(GetNode()); });
}

void EagerPlay::SetEager(bool value)
{
    isEager = value;
    // At 3, a wait of 1.5 is over after 0.5.
    speed.SetFactor(value ? 3 : 1);
}
