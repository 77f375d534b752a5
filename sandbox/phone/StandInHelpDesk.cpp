// The help desk's SDK, and its screen: a few questions, and the conversation with sandbox/backend/SupportDesk.h.

#include "engine/core/Clock.h"
#include "engine/core/Encoding.h"
#include "engine/core/Words.h"
#include "engine/device/ProtectedStorage.h"
#include "engine/interface/InputField.h"
#include "engine/interface/ScrollView.h"
#include "engine/scene/Template.h"
#include "engine/sdk/HelpshiftSdk.h"
#include "foundation/localization/LocalizationHelper.h"
#include "sandbox/backend/SupportDesk.h"
#include "sandbox/phone/NotificationTray.h"
#include "sandbox/phone/PhoneWords.h"
#include "sandbox/phone/Sheet.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

using namespace Engine;

namespace
{

/// By which support knows this phone. It has none until its player has written.
constexpr const char* helpDeskIdKey = "help_desk_id";
std::string HelpDeskId() { return ProtectedStorage::Get().Read(helpDeskIdKey).value_or(""); }

// The customMetadata of the latest opening, as JSON. Open writes it and OnClickSend sends it
// along; it lives outside both classes because the screen is made by name and is handed no
// arguments.
std::string metadataOfTheOpening;

class HelpDeskView final : public Component
{
    DESCRIBE(HelpDeskView, Component, list, article, chat, messages, field, notice, startsInChat, OnClickQuestions, OnClickQuestion,
             OnClickContact, OnClickSend)

public:
    void OnClickQuestions() { Show(list); }

    // The number picks a pair of texts: 3 shows HELP_QUESTION_3 and HELP_ANSWER_3. Both must exist
    // for each number a button passes.
    void OnClickQuestion(int number)
    {
        article->Find("Question")->Get<Text>()->SetText(Localized(fmt::format("HELP_QUESTION_{}", number)));
        article->Find("Answer")->Get<Text>()->SetText(Localized(fmt::format("HELP_ANSWER_{}", number)));
        Show(article);
    }

    void OnClickContact()
    {
        Show(chat);
        DrawMessages();
    }

    void OnClickSend()
    {
        const std::string text = field->Value();
        // Set on every press, so the notice goes away at the first press with a network. An
        // offline press returns before the field is emptied, and the player can send the same text
        // again.
        notice->SetActive(Settings::IsOffline());
        if (Settings::IsOffline() || IsBlank(text)) return;
        // The id is made with the first message that is really sent, and must be stored before
        // Write, which needs it. Later messages find it and keep to the same conversation.
        if (HelpDeskId().empty()) ProtectedStorage::Get().Write(helpDeskIdKey, NewGuid());
        SupportDesk::Write(HelpDeskId(), text, metadataOfTheOpening);
        field->SetValue("");
        DrawMessages();
    }

private:
    void OnStarted() override
    {
        // An answer from support redraws the conversation only while it is on view. Nothing is
        // missed otherwise, as OnClickContact draws it afresh on entering.
        Settings::OnChanged.Add(*this, [this](const std::string& name)
        {
            if (name == "support-answer" && chat->IsActive()) DrawMessages();
        });
        if (startsInChat) OnClickContact();
    }

    // Switches on the given page and switches off the other two, comparing the nodes themselves.
    void Show(const Weak<Node>& view)
    {
        for (const Weak<Node>& one : {list, article, chat}) one->SetActive(one.IfAlive() == view.IfAlive());
    }

    // Builds the whole conversation anew each time, so it may be called at any moment without
    // doubling a message.
    void DrawMessages()
    {
        // The loop counts the children that are left, so each must go at once; a child destroyed
        // later would still be counted and the loop would not end.
        Node& content = messages->Content();
        while (content.ChildCount() > 0) content.Child(0).DestroyNow();

        // The greeting is no stored message. It is put first at each drawing, even for a phone
        // without an id.
        float top = AddBubble({false, Localized("HELP_GREETING")}, 0);
        for (const SupportDesk::Message& message : SupportDesk::Read(HelpDeskId())) top = AddBubble(message, top);
        // The content is never lower than the view: a conversation of 300 in a view of 800 gets
        // 800, one of 1200 keeps 1200.
        content.SetSize({content.Size().x, std::max(top, messages->GetNode().Size().y)});
        // Has to follow the making of the bubbles, which are new nodes at every drawing.
        content.SetLayerBelow(GetNode().Layer());
        messages->SetShare({0, 0});
    }

    /// Answers where the next one begins.
    float AddBubble(const SupportDesk::Message& message, float top)
    {
        constexpr float widest = 440, gap = 14;
        constexpr Vector2 rim{60, 44};
        const Ref<Node> bubble = Template::Named(message.isFromPlayer ? "PhoneOwnBubble" : "PhoneBubble")->Make(&messages->Content());
        Text& text = *bubble->GetBelow<Text>(true);
        text.SetText(message.text);
        const float width = std::min(text.PreferredSize().x + 2, widest);
        bubble->SetSize(Vector2{std::max(width, 40.f), std::max(text.PreferredSize(width).y + 1, 48.f)} + rim);
        // The tops are counted downwards, while the position grows upwards, hence the minus.
        bubble->SetAnchoredPosition({0, -top, 0});
        return top + bubble->Size().y + gap;
    }

    Weak<Node> list, article, chat, notice;
    Weak<ScrollView> messages;
    Weak<InputField> field;
    bool startsInChat = false;
};
REGISTER(HelpDeskView)

class StandInHelpDesk final : public HelpshiftSdk
{
public:
    // Without both an app id and a domain the desk stays uninstalled: Open throws and push tokens
    // are not accepted.
    void Install(const std::string& appId, const std::string& domainName, const JsonObject&) override
    {
        isInstalled = !appId.empty() && !domainName.empty();
    }
    void SetEventsListener(std::shared_ptr<IHelpshiftEventsListener> value) override { listener = std::move(value); }

    void ShowFAQs(const JsonObject& configMap) override { Open("PhoneHelpDesk", configMap); }
    void ShowConversation(const JsonObject& configMap) override { Open("PhoneHelpChat", configMap); }

    void RequestUnreadMessageCount(bool shouldFetchFromServer) override
    {
        // Offline, even a request for the server is answered from the last count fetched. After a
        // fetch of 2 it reports 2 with fromCache true; before any fetch it reports 0.
        const bool fromCache = !shouldFetchFromServer || Settings::IsOffline();
        if (!fromCache) unreadCount = SupportDesk::UnreadCount(HelpDeskId());
        // The listener of this moment is passed along and kept alive, so replacing it within the
        // next frame does not redirect the event.
        if (listener) TellLater(listener, {{"count", unreadCount}, {"fromCache", fromCache}}).Start();
    }

    // Works out the flag once, so Install has to come before the token.
    void RegisterPushToken(const std::string& token) override { hasToken = isInstalled && !token.empty(); }
    void HandlePushNotification(const JsonObject& pushNotificationData) override
    {
        const Json* alert = pushNotificationData.if_contains("alert");
        // A push whose message has been read already posts nothing, as the desk's own unread count
        // decides.
        if (hasToken && alert && SupportDesk::UnreadCount(HelpDeskId()) > 0)
            NotificationTray::Post("Support", std::string(alert->as_string()));
    }

private:
    void Open(const char* screen, const JsonObject& configMap) const
    {
        if (!isInstalled) throw std::logic_error("the help desk is not installed");
        // Stored before the sheet opens, since the screen sends it with each message. at() throws
        // when the caller's map has no customMetadata.
        metadataOfTheOpening = WriteJson(configMap.at("customMetadata"));
        Sheet::Show(
            {.style = Sheet::Style::App, .caption = Spoken("Help desk (stand-in)"), .positive = Localized("HELP_BACK"), .picture = screen})
            .Start();
    }

    static Task<> TellLater(std::shared_ptr<IHelpshiftEventsListener> listener, JsonObject data)
    {
        co_await Frame.Next();
        listener->HandleHelpshiftEvent("receivedUnreadMessageCount", data);
    }

    std::shared_ptr<IHelpshiftEventsListener> listener;
    int unreadCount = 0;
    bool isInstalled = false, hasToken = false;
};

const Part helpDeskPart([] { Service<HelpshiftSdk>::Install(std::make_shared<StandInHelpDesk>()); });

}

}
