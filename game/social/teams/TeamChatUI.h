#pragma once

#include "engine/interface/InputField.h"
#include "game/social/teams/ChatMessages.h"
#include "game/social/teams/TeamUIBase.h"
#include "ui_framework/widgets/TableView.h"

class CountdownText;
class MessageBoxAnim;
class TeamInfoHolder;

/// The team's chat. Here mates talk, ask each other for lives and give some, and those who lead decide who may join.
class TeamChatUI : public TeamUIBase
{
    DESCRIBE(TeamChatUI, TeamUIBase, teamInfoHolder, tableView, chatInputField, requestHeartBtn, requestHeartDisabledBtn, refreshChatButton,
             disabledTimer, chatNormal, bottomToastMessageRoot, OnChatTyping, OnChatFinished, OnClickSend, OnClickDisabledAskLives,
             OnClickRefreshChatButton, RequestHeartAsync)

public:
    static constexpr int MaxChatRefreshCount = 3; // one more is allowed

    void UpdateChat();
    /// True when the mates have been asked.
    Task<bool> RequestHeartAsync();

    void OnChatTyping(const std::string& text);
    Task<> OnChatFinished(std::string text);
    void OnClickSend() { OnChatFinished(chatInputField->Value()).Start(); }
    void OnClickDisabledAskLives();
    void OnClickRefreshChatButton();

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    using ChatMessage = Q7NPlatform::Band::ChatMessage;

    std::vector<ChatMessage> DisplayableChats() const;
    float HeightOf(const ChatMessage& message);
    Ptr<Node> MakeRow(const ChatMessage& message);
    Task<> Answer(ChatMessage request, bool isYes);
    void UpdateRequestHeartButton();
    Task<> CheckRefreshButtonActive();

    Weak<TeamInfoHolder> teamInfoHolder;
    Weak<Q7NModule::UI::Extensions::TableView> tableView;
    Weak<InputField> chatInputField;
    Weak<Node> requestHeartBtn, requestHeartDisabledBtn, refreshChatButton, bottomToastMessageRoot;
    Weak<CountdownText> disabledTimer;
    Weak<TeamChatNormal> chatNormal; // unseen, to measure with
    Weak<MessageBoxAnim> notice;

    std::vector<ChatMessage> chatMsgs; // oldest first
    std::map<std::string, float> heights; // of what was said, by message
    int refreshedChatCount = 0;
};
