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
    static Engine::Task<> ShowOf(const ChestEvent& event) { return PopupUtility::ShowByNameAsync(event.Name + "RewardPopup"); }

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
    Engine::Task<> BurstOpen();
    Engine::Task<> Arrive(Engine::Node& box) const;
    Engine::Task<> GainRewardsWithAnimation() override;
    Engine::Task<> SetDrawerToNormalSize(std::vector<Engine::Weak<RewardDrawer>>) override { return Engine::Task<>::Done(); }

    std::string event;
    std::vector<Engine::Weak<Engine::Animation>> chests; // one for each step
    std::vector<Engine::Weak<Engine::Node>> besides; // likewise, or nothing: how far the event's own work has come
    /// Where the chest stands on the event's own screen, from which it jumps here. Else it falls in, and what was in it flies home at once.
    Engine::Weak<Engine::Node> start;
    Engine::Weak<Engine::Node> claimButton, rewardRoot;
    Engine::Weak<Engine::Opacity> canvasGroup; // all of it, which fades when everything has flown home
};

/// A chest on the event's own screen, with a mark once it has been opened. A tap tells what is in it.
class ChestMark final : public Engine::Component
{
    DESCRIBE(ChestMark, Component, button, opened, looks, columns, OnClick)

public:
    void Draw(const ChestEvent& event, int step);
    Engine::Task<> MarkOpened(); // with a jump
    void OnClick();

private:
    Engine::Weak<Engine::Button> button;
    Engine::Weak<Engine::Node> opened;
    std::vector<Engine::Weak<Engine::Node>> looks; // one for each step, where the same mark shows them all
    int columns = 0; // in which it lists what is in it, coins first; else all stand in one row
    RewardInfos rewards;
};
