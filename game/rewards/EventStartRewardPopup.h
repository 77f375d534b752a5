#pragma once

#include "engine/interface/Button.h"
#include "game/rewards/GainItemAnimatePopup.h"

struct EventStartReward
{
    std::string title; // a key of the string tables
    RewardInfos singleRewards; // booked, and pending
    GainWhere where = GainWhere::Common;
};

/// What an event gives for joining it, waiting for a tap to fly home.
class EventStartRewardPopup final : public Popup<EventStartReward, Nothing, GainItemPopupBase>
{
    DESCRIBE(EventStartRewardPopup, GainItemPopupBase, claimBtn, title, titleCanvasGroup, customCurtain, zoomRoot, OnClickClaim)

public:
    void OnWillEnter() override;
    bool AutoSetSortingOrder() const override { return false; } // its template lays it above the lobby's curtain
    bool CountsAsSeen() const override { return false; }
    void OnClickClaim();
    std::vector<Sample> Samples() const override;

private:
    bool TurnsLobbyToHome() const override { return false; }
    double DelayBeforeAnim() const override { return 0; }
    Engine::Task<> SetDrawerToNormalSize(std::vector<Engine::Weak<RewardDrawer>>) override { return Engine::Task<>::Done(); }

    Engine::Weak<Engine::Node> claimBtn, zoomRoot;
    Engine::Weak<Engine::Text> title;
    Engine::Weak<Engine::Opacity> titleCanvasGroup;
    Engine::Weak<Engine::Image> customCurtain;
};

/// The join button of an event, which says for how long lives will be unlimited.
class EventStartRewardButton final : public Engine::Component
{
    DESCRIBE(EventStartRewardButton, Engine::Component, buttonText, heartText, button)

public:
    Engine::Event<>& onClick() const { return button->Clicked; }
    void SetText(std::string btnText, int minute);

private:
    Engine::Weak<Engine::Text> buttonText, heartText;
    Engine::Weak<Engine::Button> button;
};
