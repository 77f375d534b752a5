#pragma once

#include "engine/animation/Animation.h"
#include "engine/interface/Button.h"
#include "game/events/common/ChestEvent.h"
#include "game/rewards/GainItemAnimatePopup.h"

/// The next chest of a ChestEvent: it comes into place and bursts open, and the claim books what was in it and flies it home. Whoever opens
/// it looks at the event afterwards. Its templates are named after the event: "ApplesRewardPopup".
class ChestPopup final : public Popup<Nothing, Nothing, GainItemPopupBase>
{
    DESCRIBE(ChestPopup, GainItemPopupBase, event, chests, besides, start, claimButton, rewardRoot, canvasGroup, OnClickClaim)

public:
    static Task<> ShowOf(const ChestEvent& event) { return PopupUtility::ShowByNameAsync(event.Name + "RewardPopup"); }

    std::string GetName() const override { return event + "RewardPopup"; }
    void OnWillEnter() override;
    void OnDidEnter() override;
    bool UseCommonSound() const override { return bool(start); } // one that falls in has its own
    std::vector<Sample> Samples() const override;
    void OnClickClaim();

private:
    ChestEvent& Event() const { return SeasonEvent::Of<ChestEvent>(event); }
    std::string NameInLog() const { return start ? "AnniversaryEventRewardPopup" : GetName(); }
    bool HasCoinsAmongTheRest() const override { return true; }
    Task<> BurstOpen();
    Task<> Arrive(Node& box) const;
    Task<> GainRewardsWithAnimation() override;
    Task<> SetDrawerToNormalSize(std::vector<Weak<RewardDrawer>>) override { return Task<>::Done(); }

    std::string event;
    std::vector<Weak<Animation>> chests; // one for each step
    std::vector<Weak<Node>> besides; // likewise, or nothing: how far the event's own work has come
    /// Where the chest stands on the event's own screen, from which it jumps here. Else it falls in, and what was in it flies home at once.
    Weak<Node> start;
    Weak<Node> claimButton, rewardRoot;
    Weak<Opacity> canvasGroup; // all of it, which fades when everything has flown home
};

/// A chest on the event's own screen, with a mark once it has been opened. A tap tells what is in it.
class ChestMark final : public Component
{
    DESCRIBE(ChestMark, Component, button, opened, looks, columns, OnClick)

public:
    void Draw(const ChestEvent& event, int step);
    Task<> MarkOpened(); // with a jump
    void OnClick();

private:
    Weak<Button> button;
    Weak<Node> opened;
    std::vector<Weak<Node>> looks; // one for each step, where the same mark shows them all
    int columns = 0; // in which it lists what is in it, coins first; else all stand in one row
    RewardInfos rewards;
};
