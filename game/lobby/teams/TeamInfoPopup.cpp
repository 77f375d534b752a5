/*
 * Shows one team and lets the player join, leave or edit it and manage its members. OpenPopup
 * fetches the team before anything is shown. The popup then works on its own copy, team, from
 * which UpdateTeamInfo builds the sorted rows; after a change the copy is replaced and drawn
 * again. A tap on a member stores him in chosen, and the buttons of the bubble act on that one.
 */
#include "game/lobby/teams/TeamInfoPopup.h"

#include "engine/text/AsWritten.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/profile/InputNamePopup.h"
#include "game/lobby/profile/UserProfileHelper.h"
#include "game/lobby/profile/UserProfileViewPopup.h"
#include "game/lobby/tabs/ContentTabs.h"
#include "game/lobby/teams/CommonTwoButtonPopup.h"
#include "game/lobby/teams/TeamEditPopup.h"
#include "game/lobby/teams/TeamInfoHolder.h"
#include "game/lobby/teams/TeamMemberListItem.h"
#include "game/lobby/teams/TeamRequest.h"
#include "game/lobby/teams/TeamTexts.h"
#include "game/Prelude.h"
#include "game/ui/bubbles/HoverBubble.h"
#include "game/ui/MessageBoxAnim.h"
#include "platform/band/TeamDBController.h"

using namespace Custom;
using namespace Q7NPlatform::Band;
using UserProfile::UserProfileHelper;

REGISTER(TeamInfoPopup)

/// It may lie below the profile already.
static const ListEntry followsAProfile(UserProfile::UserProfileViewPopup::TeamChosen, 10, [](const std::string& team)
{
    if (!PopupUtility::IsOpening<TeamInfoPopup>()) TeamInfoPopup::OpenPopup(team, "UserProfileViewPopup").Start();
});

/// Until his own team is known, none would be his. And nobody tells who was promoted, or refused.
static Task<DBResult<Team>> GetTeamToShow(std::string teamId)
{
    const bool isHis = teamId == Teams().MyData().TeamId || Teams().IsPendingTeamId(teamId);
    // The order matters: IsMine and the pending state are read from his own data when the popup
    // opens. For a foreign team, with his data known, the one request below is enough.
    if (isHis || !Teams().IsMyDataKnown()) co_await Teams().UpdateMyInfoAsync();
    co_return co_await Teams().GetTeamInfoAsync(std::move(teamId));
}

// Answers None when the team could not be fetched, and otherwise with whatever the popup was
// closed with.
Task<JoinType> TeamInfoPopup::OpenPopup(std::string teamId, std::string whereOpen)
{
    const auto [error, found] = co_await TeamRequest::AskOnTap(GetTeamToShow(std::move(teamId)), {false, "Loading...", true});
    if (error != DBErrorCode::None) co_return JoinType::None;
    co_return co_await PopupUtility::ShowAsync<TeamInfoPopup>({found, std::move(whereOpen)});
}

void TeamInfoPopup::OnWillEnter()
{
    team = Param().teamInfo;
    // Has to be set before UpdatePopup, which shows the list and so needs it to fill the rows.
    members->Fill = [this](RankedRow& row, int index)
    {
        const Member& member = rows.at(size_t(index));
        dynamic_cast<TeamMemberListItem&>(row).SetData(index, member);
        // The member is captured as a copy, because rows is cleared and built again at each update
        // and a reference into it would dangle.
        row.WhenTapped = [this, member, node = &row.GetNode()] { OnClickTeamMember(member, *node); };
    };
    UpdatePopup();
}

void TeamInfoPopup::OnWillLeave()
{
    bubble->Hide();
    members->Clear();
}

// A player without a team may have an empty TeamId; without the first check, a team with no id
// would then count as his.
bool TeamInfoPopup::IsMine() const { return !team.UId.empty() && team.UId == Teams().MyData().TeamId; }

// The rank is read from the team that is passed in, so a caller can ask with newer data than the
// popup shows. None stands for someone who is not in it. The comparisons with this result need the
// ranks to be ordered from None up to Leader.
MemberRank TeamInfoPopup::MyRank(const Team& known) const
{
    const Member* const me = IsMine() ? known.Members.Find(Band::MyUserId()) : nullptr;
    return me ? me->Rank : MemberRank::None;
}

void TeamInfoPopup::UpdatePopup()
{
    const bool isPending = Teams().IsPendingTeamId(team.UId);
    memberBtnGroup->SetActive(IsMine());
    // The two groups exclude each other, and neither is shown to an outsider whose teams are still
    // locked.
    notMemberBtnGroup->SetActive(!IsMine() && Teams().IsOpen());
    // While a request is pending the button stays visible but cannot be pressed, and its label
    // changes.
    joinBtn->SetInteractable(!isPending);
    pending->SetActive(isPending);
    join->SetActive(!isPending);
    UpdateTeamInfo();
}

void TeamInfoPopup::UpdateTeamInfo()
{
    teamInfoHolder->Setup(team);
    editBtn->SetActive(MyRank(team) >= MemberRank::CoLeader);
    rows.clear();
    for (const auto& [id, member] : team.Members) rows.push_back(member);
    // Highest level first, and between equal levels whoever has helped more: level 300 with 5
    // helps stands above level 269 with 640. Full ties keep the order of the team's member list.
    std::ranges::stable_sort(rows, std::greater(), [](const Member& member) { return std::pair(member.Level, member.HelpCount); });
    members->Show({.count = int(rows.size()), .keepsPlace = true});
}

// ---- into the team, and out of it

/// The team may have changed since it was opened.
Task<> TeamInfoPopup::OnClickJoin()
{
    Q7NLogger::Log("TeamInfoPopup.JoinTeam {} {}", team.UId, Param().zone);
    if (Teams().HasTeam())
    {
        MessageBoxAnim::ShowText(TeamTexts::AlreadyJoinedTeam(), 1500, 1);
        co_return;
    }
    const TeamRequest::LockLook look(false, "Loading...", true);
    const auto [error, now] = co_await TeamRequest::Ask(Teams().GetTeamInfoAsync(team.UId), look);
    if (error != DBErrorCode::None) co_return;
    // Judged by the team as just fetched, and before the name is asked for, so nobody picks a name
    // for a team that he cannot enter.
    if (Teams().MyData().Level < now.MinLevel) co_return TeamRequest::Say(DBErrorCode::LevelIsNotEnough);
    // A player whom the service does not know yet needs a name first. If he leaves it empty, no
    // request to join is sent.
    if (!Teams().IsMyUserExist() && (co_await PopupUtility::ShowAsync<InputNamePopup>()).empty()) co_return;

    const Result joined = co_await TeamRequest::Ask(Teams().JoinTeamAsync(team.UId, ""), look);
    // This arrives as an error but means that the request now waits for an answer. It has to stand
    // before HasError, which would leave the popup open.
    if (joined.error == DBErrorCode::PendingJoinRequest) co_return Close(JoinType::Pending);
    if (joined.HasError()) co_return;
    Close(JoinType::Join);
    // From here on nothing of the popup itself is used, since it is closed. The lobby may be gone
    // after the wait, hence the check below.
    co_await PopupUtility::WaitForPopupsToCloseAsync();
    if (Lobby::Instance) Lobby::Instance->GoToTeamTab();
}

Task<> TeamInfoPopup::OnClickLeave()
{
    if (!co_await IsSure("Leave", {})) co_return;
    if (!(co_await TeamRequest::Ask(Teams().LeaveTeamAsync())).HasError()) Close();
}

Task<> TeamInfoPopup::OnClickEdit()
{
    if (!co_await PopupUtility::ShowAsync<TeamEditPopup>()) co_return;
    // The controller's team is taken over after a save, without another request.
    team = Teams().TeamData();
    UpdateTeamInfo();
}

// ---- members

/// Who helps to lead may send away those below him; only the leader says who helps.
void TeamInfoPopup::OnClickTeamMember(const Member& member, const Node& row)
{
    using enum MemberRank;
    chosen = member;
    const MemberRank mine = MyRank(Teams().TeamData()); // it may have changed since the popup was opened
    // Both parts are needed: the first keeps plain members out, the second keeps a co-leader from
    // sending away another one or the leader.
    const bool isAbove = mine >= CoLeader && mine > member.Rank;
    kick->SetActive(isAbove);
    makeCoLeader->SetActive(mine == Leader && member.Rank == MemberRank::Member);
    demoteCoLeader->SetActive(mine == Leader && member.Rank == CoLeader);

    constexpr float buttonHeight = 84, frame = 44;
    // The 1 is for the profile button, which is always there. A leader who taps a plain member
    // also gets two more, so the height is 44 + 3 * 84 = 296; a plain member sees one button and a
    // height of 128. The buttons must be switched before this line, as it counts the active ones.
    const int buttons = 1 + int(kick->IsActiveSelf()) + int(makeCoLeader->IsActiveSelf()) + int(demoteCoLeader->IsActiveSelf());
    bubble->GetNode().SetSize({bubble->GetNode().Size().x, frame + buttonHeight * float(buttons)});
    const Rect area = row.LocalRect();
    bubble->Show(row.ToWorld({area.Center().x, area.Top() - 16}));
}

/// For "Kick" and the others the texts have a title and a question. Only who is sent away, or goes, does so with the red button.
Task<bool> TeamInfoPopup::IsSure(const char* action, Member member)
{
    Q7NLogger::Log("TeamInfoPopup.OnClick{} {}", action, member.UserId);
    // The action is part of the key: "Kick" and "Title" give Custom_Team_Kick_Title. A new action
    // therefore needs its own Title and Desc, and a Button text too if it counts as parting.
    const auto text = [&](std::string_view part, auto... names)
    { return Localized(fmt::format("Custom_Team_{}_{}", action, part), names...); };
    const bool isParting = std::string_view(action) == "Kick" || std::string_view(action) == "Leave";
    const TwoButtonQuestion question{text("Title"), text("Desc", AsWritten(member.UserName)), Localized(isParting ? "Cancel" : "Yes"),
                                     isParting ? text("Button") : Localized("No")};
    const TwoButtonAnswer answer = co_await PopupUtility::ShowAsync<CommonTwoButtonPopup>(question);
    // Green means Cancel when parting and Yes otherwise, so the button that agrees changes with
    // the action. Closing the popup gives None, which is a no in both cases.
    co_return answer == (isParting ? TwoButtonAnswer::Red : TwoButtonAnswer::Green);
}

Task<> TeamInfoPopup::OnClickKick()
{
    bubble->Hide();
    if (co_await IsSure("Kick", chosen)) co_await ChangeMember(Teams().KickMemberAsync(chosen.UserId, chosen.UserName));
}

Task<> TeamInfoPopup::OnClickMakeCoLeader()
{
    bubble->Hide();
    if (co_await IsSure("MakeCoLeader", chosen)) co_await ChangeMember(Teams().PromoteMemberAsync(chosen.UserId));
}

Task<> TeamInfoPopup::OnClickDemoteCoLeader()
{
    bubble->Hide();
    if (co_await IsSure("DemoteCoLeader", chosen)) co_await ChangeMember(Teams().DemoteMemberAsync(chosen.UserId));
}

// The common end of the three actions on a member. Only when the request succeeded is the team
// read again and drawn, for the ranks and rows come from that copy.
Task<> TeamInfoPopup::ChangeMember(Task<Result> request)
{
    if ((co_await TeamRequest::Ask(std::move(request))).HasError()) co_return;
    const auto [error, now] = co_await TeamRequest::Hold(Teams().GetTeamInfoAsync(team.UId, true)); // what is cached may be older
    // Stands before Say, so a team that has ceased to exist brings up no message.
    if (error == DBErrorCode::NotExistTeamID) co_return;
    TeamRequest::Say(error);
    if (error != DBErrorCode::None) co_return;
    team = now;
    UpdateTeamInfo();
}

void TeamInfoPopup::OnClickViewProfile()
{
    bubble->Hide();
    UserProfileHelper::ShowProfile(chosen, team);
}

auto TeamInfoPopup::Samples() const -> std::vector<Sample>
{
    Team sample{.UId = "643f1c9a2e",
                .Name = "The Wandering Waffles",
                .Description = "We win together, we snack together, and nobody runs out of lives.",
                .BadgeIndex = 11,
                .MinLevel = 50,
                .MaxMemberCount = 30,
                .CurrentMemberCount = 8,
                .IsClosed = true};
    const char* names[] = {"Wilhelmina Butter", "Nougat", "Biscuit", "Pip", "Anna Bell", "Toffee 77", "Marzi", "Crumble"};
    // Levels fall by 31 and helps by 77 from one to the next, so the eighth still has 83 and 101.
    // The third is the leader and the sixth a co-leader, which puts each rank into the list.
    for (int i = 0; i < 8; ++i)
        sample.Members[names[i]] = {.UserId = names[i],
                                    .UserName = names[i],
                                    .Rank = i == 2   ? MemberRank::Leader
                                            : i == 5 ? MemberRank::CoLeader
                                                     : MemberRank::Member,
                                    .Level = 300 - 31 * i,
                                    .HelpCount = 640 - 77 * i};
    const auto begin = []
    {
        PlayerInfo::UpdateFirstTryObject(60, true);
        // The service has to run before the popup enters, because UpdatePopup asks Teams() about
        // the player.
        TabTeam::ServiceStart.Run();
    };
    return {Sample({sample, ""}, begin)};
}
