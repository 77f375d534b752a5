#pragma once

#include "game/flow/level_popups/ContinuePopupBase.h"
#include "game/modes/match3d/PlayController.h"

namespace Custom
{

struct Match3DContinueOffer
{
    Match3D::Defeat reason;
    int number = 1; // of the offer in this attempt: 1 to 3, which is also for all that follow
    int secondsLeft = 0;

    int Cost() const;
};

/// Offers room in the tray, or more time. True when the coins are paid.
class Match3DContinuePopup final : public Popup<Match3DContinueOffer, bool, ContinuePopupBase>
{
    DESCRIBE(Match3DContinuePopup, ContinuePopupBase, price, outOfSpaceRoot, outOfTimesRoot, timeLeft, goHeart)

public:
    void OnWillEnter() override;
    std::vector<Sample> Samples() const override;

private:
    int Price() const override { return Param().Cost(); }
    void PlayOnForCoins(int price) override;
    void PrepareWarning(Sequence& entry) override;
    void GiveUp() override { Close(false); }

    Weak<Text> price, timeLeft; // he should know for how long he pays: the coins lie over the clock
    Weak<Node> outOfSpaceRoot, outOfTimesRoot, goHeart;
};

}
