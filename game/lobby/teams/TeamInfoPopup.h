#pragma once

#include "game/lobby/rankings/RankedList.h"
#include "game/ui/Popup.h"

class HoverBubble;
class TeamInfoHolder;

struct TeamInfoParam
{
    Q7NPlatform::Band::Team teamInfo; // with its members
    std::string zone; // from where it was opened
};

/// How the player's membership has changed in a team's popup.
enum class JoinType { None, Pending, Join };

/// Any team: its members, and what the player may do there. It is opened with the team's id, from wherever that is shown.
class TeamInfoPopup : public Popup<TeamInfoParam, JoinType>
{
    DESCRIBE(TeamInfoPopup, BasePopupHandler, teamInfoHolder, members, notMemberBtnGroup, memberBtnGroup, editBtn, joinBtn, pending, join,
             bubble, kick, makeCoLeader, demoteCoLeader, OnClickJoin, OnClickEdit, OnClickLeave, OnClickKick, OnClickMakeCoLeader,
             OnClickDemoteCoLeader, OnClickViewProfile)

public:
    /// Without an answer the player hears so, and nothing opens.
    static Task<JoinType> OpenPopup(std::string teamId, std::string whereOpen);

    void OnWillEnter() override;
    void OnWillLeave() override;
    std::vector<Sample> Samples() const override;

    Task<> OnClickJoin();
    Task<> OnClickEdit();
    Task<> OnClickLeave();

    // ---- in the bubble over a member
    Task<> OnClickKick();
    Task<> OnClickMakeCoLeader();
    Task<> OnClickDemoteCoLeader();
    void OnClickViewProfile();

private:
    using Member = Q7NPlatform::Band::TeamMember;
    using Result = Q7NPlatform::Band::DBResult<>;

    bool IsMine() const;
    Q7NPlatform::Band::MemberRank MyRank(const Q7NPlatform::Band::Team& known) const; // if this team is his
    void UpdatePopup();
    void UpdateTeamInfo();
    void OnClickTeamMember(const Member& member, const Node& row);
    Task<bool> IsSure(const char* action, Member member);
    Task<> ChangeMember(Task<Result> request);

    Weak<TeamInfoHolder> teamInfoHolder;
    Weak<Custom::RankedList> members;
    Weak<Node> notMemberBtnGroup, memberBtnGroup, editBtn, pending, join, kick, makeCoLeader, demoteCoLeader;
    Weak<Control> joinBtn;
    Weak<HoverBubble> bubble;

    Q7NPlatform::Band::Team team;
    std::vector<Member> rows; // the highest level first
    Member chosen; // for whom the bubble was opened
};
