#pragma once

#include "engine/core/OrderedList.h"
#include "engine/text/Text.h"
#include "game/rewards/GainTargets.h"

/// The template CoinBar: the player's coins, less those that have still to fly in. A tap leads to the shop.
class CoinStatusBarHandler final : public Component, public IGainAnimatable
{
    DESCRIBE(CoinStatusBarHandler, Component, coinIcon, coinCountText, OnClickCoinBar)

public:
    static inline OrderedList<void()> Clicked;

    static Ptr<CoinStatusBarHandler> GetLastOne() { return activeCoinBarHandlers.Last(); }
    static void RefreshAll() { activeCoinBarHandlers.ForEach(&CoinStatusBarHandler::UpdateCountText); }
    static int CoinCountOnUI();

    void OnArrived() override { PlayLanding(GetNode(), "GainParticle", GetDestPos()); }
    Vector3 GetDestPos() override { return coinIcon->Position(); }
    void OnClickCoinBar();

protected:
    void OnEnabled() override;
    void OnDisabled() override;

private:
    void UpdateCountText();

    [[clang::no_destroy]] static inline ActiveTargets<CoinStatusBarHandler> activeCoinBarHandlers;
    Weak<Node> coinIcon;
    Weak<Text> coinCountText;
};
