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
    Node& HeartIcon() const { return *heartIcon; }

private:
    Weak<Node> heartIcon;
    Weak<Text> senderName;
    Weak<Custom::UserProfile::UserProfileIconView> look;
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

    Task<> OnClickRequest();
    Task<> OnClickJoinTeam();

private:
    void Redraw();
    Ptr<Node> MakeRow(int index);
    Task<> TakeOutHeart(int index);
    Task<> FlyHeart(int index);
    Task<> HideOneAndMoveDrawers(int index);
    Task<> CloseAfterFlights();
    Task<> LeaveForTheLobby();

    Weak<Node> noTeamRoot, hasTeamRoot, noHeartRoot;
    Weak<Q7NModule::UI::Extensions::TableView> table;
    Weak<Text> heartCountText;
    std::vector<ReceivedRewardInfo> lives;
    int flying = 0; // lives that the bar has not got yet
};
