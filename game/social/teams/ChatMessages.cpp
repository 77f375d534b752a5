/*
 * Fills the rows of the team chat, one class for each kind of entry. The base keeps a copy of the
 * message, which the answer buttons hand back, and sets name and time; the overrides call it first
 * and then add their own parts. Name and look come from the present member list where the sender
 * is still in it.
 */
#include "game/social/teams/ChatMessages.h"

#include "engine/core/Words.h"
#include "engine/text/AsWritten.h"
#include "game/lobby/profile/UserProfileHelper.h"
#include "game/lobby/teams/TeamRequest.h"
#include "game/lobby/teams/TeamTexts.h"
#include "game/Prelude.h"
#include "game/ui/GaugeWithText.h"
#include "platform/band/TeamDBController.h"
#include "platform/time/ServerTime.h"

using namespace Custom;
using Q7NPlatform::Band::Band, Q7NPlatform::Band::DBErrorCode, Q7NPlatform::Band::TeamDBController, Q7NPlatform::Band::TeamMember;

REGISTER(ChatMessageElement)
REGISTER(TeamChatNormal)
REGISTER(TeamChatSystem)
REGISTER(TeamChatRequestHeart)
REGISTER(TeamChatRequestJoin)

/// Null for who has left the team.
static const TeamMember* Sender(const Q7NPlatform::Band::ChatMessage& message)
{
    return TeamDBController::Instance().TeamData().Members.Find(message.SenderId);
}

std::string ChatMessageElement::TimeStamp(DateTime sent)
{
    const DateTime then = sent.ToLocalTime(), now = Q7NModule::TimeUtility::ServerTime::Instance().GetServerTime().ToLocalTime();
    // Calendar days are compared, not hours: sent at 23:50 and read at 00:10, a message is 1 day
    // old. One dated ahead of the server's clock gives zero or less and shows its time.
    const int days = int((now.Date() - then.Date()).TotalDays());
    return days <= 0 ? then.ToString("HH:mm") : Localized("TEAM_DAYS_AGO", days);
}

/// A mate who has changed his name has the new one on old messages too.
void ChatMessageElement::SetData(const ChatMessage& shown)
{
    message = shown;
    const TeamMember* sender = Sender(shown);
    if (userName) userName->SetText(AsWritten(sender && !IsBlank(sender->UserName) ? sender->UserName : shown.Sender));
    if (sendTime) sendTime->SetText(TimeStamp(shown.SendTime));
}

void TeamChatNormal::SetData(const ChatMessage& shown)
{
    ChatMessageElement::SetData(shown);
    words->SetText(AsWritten(shown.Message));
    // The same HeightFor gives the table its row height, so the row and the space kept for it
    // agree.
    GetNode().SetSize({GetNode().Size().x, HeightFor(shown.Message)});
    if (!look) return;
    const TeamMember* sender = Sender(shown);
    // The copy gives the call below an address to take; for a sender who has left, null is passed
    // and not this empty record.
    auto common = sender ? sender->Common : Q7NPlatform::CommonDB::CommonDBData();
    look->SetIcon(UserProfile::UserProfileHelper::GetUserProfileInfo(sender ? &common : nullptr));
}

/// The words have the whole of it but for a fixed frame.
float TeamChatNormal::HeightFor(const std::string& text) const
{
    constexpr float frame = 90, fewestHeight = 30;
    words->SetText(AsWritten(text));
    // Words 50 high give 140; words 20 high count as 30 and give 120. Measuring overwrites the
    // words of the element it is called on and uses that element's width.
    return frame + std::max(words->PreferredSize(words->GetNode().Size().x).y, fewestHeight);
}

void TeamChatSystem::SetData(const ChatMessage& shown)
{
    ChatMessageElement::SetData(shown);
    title->SetText(TeamTexts::TranslateSystemMessage(shown.Message));
}

void TeamChatRequestHeart::SetData(const ChatMessage& shown)
{
    ChatMessageElement::SetData(shown);
    const bool isMine = shown.SenderId == Band::MyUserId(), hasHelped = std::ranges::count(shown.HeartSenderIdList, Band::MyUserId()) != 0;
    dynamicResourceChanger.SetDynamicResources(isMine);
    // For a mate's request exactly one of the two buttons shows, depending on whether the player's
    // id is among the helpers.
    sendBtn->SetActive(!isMine && !hasHelped);
    sendBtnDisabled->SetActive(!isMine && hasHelped);
    gauge->UpdateGauge(int(shown.HeartSenderIdList.size()), int(TeamDBController::HeartsForARequest), true).Start();
}

void TeamChatRequestHeart::OnClickDisableSendHeart() { TeamRequest::Say(DBErrorCode::AlreadySendHeart); }
