/*
 * Runs the team chat. Events of the team service rebuild chatMsgs, and the table then asks for
 * count, height and row through the callbacks set in OnCreated. Rows come from a pool and send the
 * player's decisions back through WhenAnswered to Answer. Service events are heard only between
 * OnEnabled and OnDisabled. Typed words pass a word check before they are sent, and asking for
 * lives starts a timer that decides which of two buttons shows.
 */
#include "game/social/teams/TeamChatUI.h"

#include "engine/core/TellFailure.h"
#include "engine/core/Words.h"
#include "engine/scene/Template.h"
#include "game/analytics/LogHelper.h"
#include "game/lobby/profile/BadWordFilter.h"
#include "game/lobby/teams/TeamInfoHolder.h"
#include "game/lobby/teams/TeamRequest.h"
#include "game/lobby/teams/TeamTexts.h"
#include "game/lobby/teams/TeamTimers.h"
#include "game/Prelude.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/time/TextTimer.h"
#include "game/ui/ToastMessageAnim.h"
#include "platform/band/TeamDBController.h"
#include "platform/sound/VQSoundHelper.h"
#include "platform/time/ServerTime.h"
#include "ui_framework/pools/Pool.h"

using namespace Custom;
using namespace Q7NPlatform::Band;
using Q7NModule::TimeUtility::ServerTime, Q7NModule::TimeUtility::TimerManager;
using Q7NModule::VQPool::Pool;

REGISTER(TeamChatUI)

static std::string TemplateFor(const ChatMessage& message)
{
    // The name serves both the pool, for the row, and HeightOf, for its size, so a kind cannot be
    // measured by one template and shown by another.
    switch (message.Type)
    {
    case ChatType::Normal: return message.SenderId == Band::MyUserId() ? "Band_ChatNormal_Me" : "Band_ChatNormal_Other";
    case ChatType::HeartRequest: return "Band_ChatHeartRequest";
    case ChatType::JoinRequest: return "Band_ChatJoinRequest";
    default: return "Band_ChatSystem";
    }
}

void TeamChatUI::OnCreated()
{
    // The callbacks read chatMsgs by index with at(), so the table has to be refreshed whenever
    // the list is replaced, as UpdateChat does.
    tableView->OnGetTotalCellItemCount = [this] { return int(chatMsgs.size()); };
    tableView->OnGetCellItemSize = [this](int index)
    { return Vector2(tableView->GetNode().Size().x, HeightOf(chatMsgs.at(size_t(index)))); };
    tableView->OnGetCellItem = [this](int index) { return MakeRow(chatMsgs.at(size_t(index))); };
    tableView->OnReleaseCellItem = [](Node& row) { Pool::AbandonImmediate(row); };
    chatInputField->Began.Add(*this, [] { VQSoundHelper::Play("band_button_click"); });
    // The time left is reckoned against the server's clock, not that of the device.
    disabledTimer->CountDown([]
    { return TimerManager::Instance().GetEndTime(TeamTimerType::TeamRequestHeartCooltime) - ServerTime::Instance().GetServerTime(); },
                             [](TimeSpan left) { return TeamTimerType::Words(left); });
    // The end of the wait brings no event from the service, so the buttons are swapped from here.
    disabledTimer->OnFinished.Add(*this, &TeamChatUI::UpdateRequestHeartButton);
}

void TeamChatUI::OnEnabled()
{
    Teams().OnMyChatValueChanged.Add(*this, &TeamChatUI::UpdateChat);
    Teams().OnMyDataValueChanged.Add(*this, [this](const User&, const Team& team)
    {
        teamInfoHolder->Setup(team);
        UpdateChat(); // he may decide now who joins
    });
    // Changes made while the view was disabled were not heard, so chat and buttons are read anew.
    UpdateChat();
    UpdateRequestHeartButton();
}

void TeamChatUI::OnDisabled()
{
    Teams().OnMyChatValueChanged.Remove(*this);
    Teams().OnMyDataValueChanged.Remove(*this);
    // The rows go before the messages they were made from. With the list emptied, the next
    // UpdateChat that finds messages sees a different count and scrolls to the end.
    tableView->ClearAllCells();
    chatMsgs.clear();
}

// ---- what was said

/// A new line scrolls to the end. While the line is down, what was read stays; it is read anew with the next connection.
void TeamChatUI::UpdateChat()
{
    if (!Teams().IsTeamDBValid() || !Teams().HasTeam() || !Teams().IsSocketConnected()) return;
    const size_t before = chatMsgs.size();
    chatMsgs = DisplayableChats();
    CheckRefreshButtonActive().Start();
    TellFailure([this] { tableView->RefreshAll(); }, [](const std::exception& failure)
    { Assertion::Check(false, fmt::format("TeamChatUI.UpdateChat Failed: {}", ShortName(typeid(failure)))); });
    // Only the count is compared, so a request for lives that gains a helper is redrawn without
    // moving what the player is reading.
    if (chatMsgs.size() != before) tableView->FocusItem(int(chatMsgs.size()) - 1, 1, 0);
}

/// Who wants to join is shown to those who decide. What has no row of its own would lie over the others.
std::vector<ChatMessage> TeamChatUI::DisplayableChats() const
{
    const TeamMember* const me = Teams().TeamData().Members.Find(Band::MyUserId());
    // Ranks are compared by order, so those above CoLeader decide as well.
    const bool decides = me && me->Rank >= MemberRank::CoLeader;
    std::vector<ChatMessage> shown;
    std::ranges::copy_if(Teams().Chats(), std::back_inserter(shown), [&](const ChatMessage& message)
    {
        using enum ChatType;
        if (message.Type > JoinRequest) Q7NLogger::LogWarning("TeamChatUI: messages of the kind {} are not implemented", int(message.Type));
        return message.Type == Normal || message.Type == System || message.Type == HeartRequest || (message.Type == JoinRequest && decides);
    });
    // Stable, so messages with the same time keep the order in which the service lists them.
    std::ranges::stable_sort(shown, {}, &ChatMessage::SendTime);
    return shown;
}

float TeamChatUI::HeightOf(const ChatMessage& message)
{
    // Only spoken words vary in height; the other kinds take that of their template.
    if (message.Type != ChatType::Normal) return Template::Named(TemplateFor(message))->Prototype().Size().y;
    // try_emplace looks up and inserts in one step, so each text is measured once. The heights
    // outlive closing the chat, which rests on a message keeping its words under the same UId.
    const auto [height, isNew] = heights.try_emplace(message.UId);
    if (isNew) height->second = chatNormal->HeightFor(message.Message);
    return height->second;
}

Ptr<Node> TeamChatUI::MakeRow(const ChatMessage& message)
{
    const Ptr<ChatMessageElement> row = Pool::GetItem<ChatMessageElement>(TemplateFor(message), tableView->Content());
    if (!row) return nullptr;
    row->GetNode().SetScale(1);
    // Set on each use, since a row from the pool may have served before.
    row->WhenAnswered = [this](const ChatMessage& request, bool isYes) { Answer(request, isYes).Start(); };
    row->SetData(message);
    return row->GetNode();
}

/// A chat is never empty for long, so the player may ask for it again.
Task<> TeamChatUI::CheckRefreshButtonActive()
{
    // Hidden at each update and brought back only if the list is still empty after the delay, so a
    // chat that is just arriving does not flash the button. The count of tries starts again then.
    refreshChatButton->SetActive(false);
    if (!chatMsgs.empty()) co_return;
    co_await Frame.Delay(3, WhileInUse());
    refreshChatButton->SetActive(chatMsgs.empty());
    refreshedChatCount = 0;
}

void TeamChatUI::OnClickRefreshChatButton()
{
    if (refreshedChatCount > MaxChatRefreshCount)
        return LogHelper::SendAssertLog("TeamChatUI.OnClickRefreshChatButton", "CanRefreshChat is false");
    // With a maximum of 3, the first three taps leave the button up. The fourth raises the count
    // to 4 and hides it but still asks; a fifth would end at the check above.
    refreshChatButton->SetActive(++refreshedChatCount <= MaxChatRefreshCount);
    TellFailure([] { Teams().RequestAllChatLog(); }, [](const std::exception& failure)
    { LogHelper::SendVerboseLog(fmt::format("TeamChatUI.OnClickRefreshChatButton : {}", failure.what())); });
    // The lock lasts as long as the coroutine's scope. The closure is static, so it outlives the
    // coroutine, which is started and not awaited.
    static constexpr auto hold = []() -> Task<>
    {
        const Q7NModule::Core::ScreenMultiLock lock({false, "", true});
        co_await Frame.Delay(1);
    };
    hold().Start();
}

// ---- what the player says

/// The notice names the number at which the field ends.
void TeamChatUI::OnChatTyping(const std::string& text)
{
    const int most = chatInputField->MostCharacters();
    if (CountCharacters(text) >= most) MessageBoxAnim::ShowText(TeamTexts::ChatMessageTooLong(most), 1000, 1);
}

/// What could not be said stays in the field.
Task<> TeamChatUI::OnChatFinished(std::string text)
{
    if (!IsBlank(text) && BadWordFilter::IsContainBadWord(text))
    {
        MessageBoxAnim::ShowText(TeamTexts::InappropriateMessage(), 1000, 1);
        co_return;
    }
    // Emptied before the wait, so a second tap on send meanwhile finds nothing to say. The check
    // for bad words comes earlier and so leaves the text in place.
    chatInputField->SetValue("");
    if (IsBlank(text)) co_return;
    const DBResult<> said = co_await Teams().SendNormalChatMessageAsync(text);
    TeamRequest::Say(said.error);
    // Put back only into an empty field, so as not to overwrite what he has typed since.
    if (said.HasError() && chatInputField->Value().empty()) chatInputField->SetValue(text);
}

// ---- lives, and those who want to join

void TeamChatUI::UpdateRequestHeartButton()
{
    const bool hasLives = Teams().GetBand().EnableHeartSystem();
    // One of the two buttons shows where the team has lives at all, and neither where it has not.
    const bool mustWait = TimerManager::Instance().IsRunning(TeamTimerType::TeamRequestHeartCooltime);
    requestHeartBtn->SetActive(hasLives && !mustWait);
    requestHeartDisabledBtn->SetActive(hasLives && mustWait);
}

Task<bool> TeamChatUI::RequestHeartAsync()
{
    // An empty text means that nothing stands against asking.
    if (const std::string refusal = Teams().GetBand().BeforeRequestHeart(); !refusal.empty())
    {
        ToastMessageAnim::ShowOnPopup(refusal, bottomToastMessageRoot, ToastMessageAnim::TextColor::Purple, 1);
        co_return false;
    }
    const DBResult<> asked = co_await TeamRequest::Ask(Teams().RequestHeartAsync());
    // The wait begins only when the service has agreed, so after a failure he may ask again at
    // once. It must begin before the buttons are updated, as they read this timer.
    if (!asked.HasError()) TimerManager::Instance().AddTimer(TeamTimerType::TeamRequestHeartCooltime, TeamTimerType::RequestHeartMinutes);
    UpdateRequestHeartButton();
    co_return !asked.HasError();
}

void TeamChatUI::OnClickDisabledAskLives()
{
    // While the last notice is still up, further taps do not stack new ones.
    const bool isShown = notice && notice->GetNode().IsActive();
    if (!isShown) notice = MessageBoxAnim::ShowText(TeamTexts::NeedWaitToRequestHeart(), 1000, 1);
}

// The request is taken by value, because the row may be back in the pool and chatMsgs replaced
// before the service answers.
Task<> TeamChatUI::Answer(ChatMessage request, bool isYes)
{
    if (request.Type == ChatType::HeartRequest)
    {
        VQSoundHelper::Play("band_button_click"); // with that of the button: a gift is louder
        co_await TeamRequest::Ask(Teams().SendHeartAsync(request), {});
    }
    else if (!isYes) co_await TeamRequest::Ask(Teams().DeclineJoinRequestAsync(request));
    else
    {
        const auto [error] = co_await TeamRequest::Hold(Teams().AcceptJoinRequestAsync(request));
        // This one error has words of its own here; other results go to TeamRequest::Say.
        if (error == DBErrorCode::AlreadyHasJoinedTeam) MessageBoxAnim::Show("TEAM_HAS_JOINED_ANOTHER", 1000, 1);
        else TeamRequest::Say(error);
    }
}
