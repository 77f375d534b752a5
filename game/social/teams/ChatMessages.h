#pragma once

#include "engine/text/Text.h"
#include "game/lobby/profile/UserProfileIconView.h"
#include "game/ui/themes/DynamicResourceChanger.h"
#include "platform/band/Records.h"
#include "ui_framework/pools/Recycler.h"

class GaugeWithText;

/// One entry of the team's chat. Each kind has a template of its own.
class ChatMessageElement : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(ChatMessageElement, Q7NModule::VQPool::Recycler, userName, sendTime)

public:
    using ChatMessage = Q7NPlatform::Band::ChatMessage;

    virtual void SetData(const ChatMessage& shown);

    std::function<void(const ChatMessage& message, bool isYes)> WhenAnswered; // a request, by the player

    /// "14:05", or how many days ago.
    static std::string TimeStamp(DateTime sent);

protected:
    void Answer(bool isYes) { WhenAnswered(message, isYes); }

    Weak<Text> userName, sendTime;

private:
    ChatMessage message;
};

/// What somebody has said: "Band_ChatNormal_Me" and "Band_ChatNormal_Other". It is as high as its words need.
class TeamChatNormal : public ChatMessageElement
{
    DESCRIBE(TeamChatNormal, ChatMessageElement, words, look)

public:
    void SetData(const ChatMessage& shown) override;
    float HeightFor(const std::string& text) const;

private:
    Weak<Text> words;
    Weak<Custom::UserProfile::UserProfileIconView> look; // of others
};

class TeamChatSystem : public ChatMessageElement
{
    DESCRIBE(TeamChatSystem, ChatMessageElement, title)

public:
    void SetData(const ChatMessage& shown) override;

private:
    Weak<Text> title;
};

/// Somebody asks for lives. The player's own request has no button.
class TeamChatRequestHeart : public ChatMessageElement
{
    DESCRIBE(TeamChatRequestHeart, ChatMessageElement, dynamicResourceChanger, sendBtn, sendBtnDisabled, gauge, OnClickSendHeart,
             OnClickDisableSendHeart)

public:
    void SetData(const ChatMessage& shown) override;
    void OnClickSendHeart() { Answer(true); }
    void OnClickDisableSendHeart(); // he has helped already

private:
    DynamicResourceChanger dynamicResourceChanger;
    Weak<Node> sendBtn, sendBtnDisabled;
    Weak<GaugeWithText> gauge;
};

/// Somebody wants to join. Only those who lead the team see it.
class TeamChatRequestJoin : public ChatMessageElement
{
    DESCRIBE(TeamChatRequestJoin, ChatMessageElement, OnClickAccept, OnClickDecline)

public:
    void OnClickAccept() { Answer(true); }
    void OnClickDecline() { Answer(false); }
};
