#pragma once

#include "engine/text/Text.h"
#include "game/events/common/EventPopups.h"
#include "game/events/season_pass/PassEvent.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/Popup.h"

/// How it goes, step by step.
class SeasonPassStartPopup final : public EventStartPopup
{
    DESCRIBE(SeasonPassStartPopup, EventStartPopup, steps)

public:
    void OnWillEnter() override;

private:
    Engine::Task<> ShowSteps();

    std::vector<Engine::Weak<Engine::Node>> steps; // pop up one after another
};

/// Sells the season's pass, and then gives thanks. Whoever opens it asks the event afterwards.
class SeasonPassBuyPopup final : public Popup<>
{
    DESCRIBE(SeasonPassBuyPopup, BasePopupHandler, goods, price, moves, offer, thanks, OnClickBuy)

public:
    void OnWillEnter() override;
    void OnClickBuy();
    std::vector<Sample> Samples() const override;

private:
    void ShowGoods();
    void GiveThanks(bool isBought);

    RewardInfos offered;
    Engine::Weak<RewardDrawerHolder> goods;
    Engine::Weak<Engine::Text> price;
    Engine::Weak<Engine::Node> moves; // that it lets a lost level go on
    std::vector<Engine::Weak<Engine::Node>> offer, thanks;
};

/// Tells that a season is over, and gives what was still behind its doors. Who buys the pass now still gets the golden gifts.
class SeasonPassEndPopup final : public Popup<>
{
    DESCRIBE(SeasonPassEndPopup, BasePopupHandler, gifts, passButton, farewell, OnClickBuy)

public:
    void OnWillEnter() override { TakeGifts(); }
    void OnWillLeave() override { PassEvent::Instance().Settle(); }
    void OnClickBuy() { Buy().Start(); }
    std::vector<Sample> Samples() const override;

private:
    void TakeGifts();
    Engine::Task<> Buy();

    Engine::Weak<RewardDrawerHolder> gifts;
    Engine::Weak<Engine::Node> passButton, farewell; // one of them is there
    RewardInfos taken;
};
