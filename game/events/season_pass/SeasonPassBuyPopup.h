#pragma once

#include "engine/text/Text.h"
#include "game/events/season_pass/PassEvent.h"
#include "game/rewards/RewardDrawer.h"
#include "game/ui/Popup.h"
#include "game/ui/tutorial/SequentialTutorialPopup.h"

/// How it goes, step by step.
class SeasonPassTutorialPopup final : public SequentialTutorialPopup
{
    DESCRIBE(SeasonPassTutorialPopup, SequentialTutorialPopup)
};

/// Sells the season's pass. Whoever opens it asks the event afterwards.
class SeasonPassBuyPopup final : public Popup<>
{
    DESCRIBE(SeasonPassBuyPopup, BasePopupHandler, goods, price, moreMovesBadge, OnClickBuy)

public:
    static bool BringsMoves(); // it lets a lost level go on

    void OnWillEnter() override;
    void OnWillLeave() override;
    void OnClickBuy();

private:
    void ShowGoods();

    RewardInfos offered;
    Weak<RewardDrawerHolder> goods;
    Weak<Text> price;
    Weak<Node> moreMovesBadge;
};

/// Gives thanks for the pass, before its doors open; also for the moves, if it brings any.
class SeasonPassBuySuccessPopup final : public Popup<bool>
{
    DESCRIBE(SeasonPassBuySuccessPopup, BasePopupHandler, rewardMovesGo)

public:
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override { return {false, true}; }

private:
    Weak<Node> rewardMovesGo;
};
