/*
 * Declares the lobby icon of the piggy bank, which has two sides. Redrawing takes everything from
 * the saved state and can be repeated at will, while the two Animate tasks take the number of
 * arriving coins from their caller and show it.
 */
#pragma once

#include "engine/animation/Animation.h"
#include "engine/text/Text.h"
#include "game/lobby/side_bar/SideBarIcon.h"
#include "game/ui/gauges/Gauge.h"

/// The pig at the edge of the lobby, with what it holds.
class PiggyBankIcon final : public AlwaysOpenedSideBarIcon
{
    DESCRIBE(PiggyBankIcon, AlwaysOpenedSideBarIcon, progress, mainImage, textBgImage, coinIcon, particle, coinFullParticle, coinCountText,
             animator, coinToGet, iconRoot, getCoinCountText, toastRoot, OnClick, OnGainCoinEach)

public:
    bool CanShow() const override;
    int FixedOrder() const override { return 2; }
    void Initialize() override { Refresh(); }
    Task<> RedrawAsync() override;
    // Does not wait for the redraw, which itself waits for the base class first, so a caller
    // cannot rely on the new texts when this returns.
    void Refresh() { RedrawAsync().Start(); }
    void OnClick();

    Node& ToastRoot() const { return *toastRoot; }
    void UpdateGauge(int coinCount, bool instant);
    void OnGainCoinEach(int gainAmount); // only the number that is shown
    Task<> AnimateGain(int coinCount); // a coin jumps in
    Task<> AnimateFull(int coinCount); // it bounces off

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void OnCoinLanded();
    void OnGainAnimateEnd();

    Weak<Gauge> progress;
    Weak<Image> mainImage, textBgImage;
    Weak<Node> coinIcon, particle, coinFullParticle, coinToGet, iconRoot, toastRoot;
    Weak<Text> coinCountText, getCoinCountText;
    // The names that AnimateFull and OnGainAnimateEnd trigger; they have to match.
    Animator animator{"full", "jump"};
};
