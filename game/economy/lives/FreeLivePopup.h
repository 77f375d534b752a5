#pragma once

#include "engine/text/Text.h"
#include "game/lobby/profile/UserProfileIconView.h"
#include "game/lobby/teams/HeartBox.h"
#include "game/ui/Popup.h"
#include "ui_framework/pools/Recycler.h"
#include "ui_framework/widgets/TableView.h"

/// A life in the box, and from whom it is.
class ReceivedHeartDrawer : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(ReceivedHeartDrawer, Q7NModule::VQPool::Recycler, heartIcon, senderName, look, OnClickGain)

public:
    void DrawReward(const ReceivedRewardInfo& info, std::function<void()> take);
    void OnClickGain() { take(); }
    Engine::Node& HeartIcon() const { return *heartIcon; }

private:
    Engine::Weak<Engine::Node> heartIcon;
    Engine::Weak<Engine::Text> senderName;
    Engine::Weak<Custom::UserProfile::UserProfileIconView> look;
    std::function<void()> take;
};

/// The lives that mates have sent. The player takes out one after another, or asks for more.
class FreeLivePopup : public Popup<>
{
    DESCRIBE(FreeLivePopup, BasePopupHandler, noTeamRoot, hasTeamRoot, noHeartRoot, table, heartCountText, OnClickRequest, OnClickJoinTeam)

public:
    void OnWillEnter() override;
    void OnDidLeave() override;
    void OnClickClose() override { CloseAfterFlights().Start(); }
    void HandleEscapeKey() override { OnClickClose(); }
    std::vector<Sample> Samples() const override;

    Engine::Task<> OnClickRequest();
    Engine::Task<> OnClickJoinTeam();

private:
    void Redraw();
    Engine::Ptr<Engine::Node> MakeRow(int index);
    Engine::Task<> TakeOutHeart(int index);
    Engine::Task<> FlyHeart(int index);
    Engine::Task<> HideOneAndMoveDrawers(int index);
    Engine::Task<> CloseAfterFlights();
    Engine::Task<> LeaveForTheLobby();

    Engine::Weak<Engine::Node> noTeamRoot, hasTeamRoot, noHeartRoot;
    Engine::Weak<Q7NModule::UI::Extensions::TableView> table;
    Engine::Weak<Engine::Text> heartCountText;
    std::vector<ReceivedRewardInfo> lives;
    int flying = 0; // lives that the bar has not got yet
};
