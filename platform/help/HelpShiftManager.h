/*
 * Declares the bridge between the platform's help desk and the Helpshift SDK. The SDK reports to
 * the listener, which passes the unread count on through a static event; the manager subscribes to
 * that event and keeps the latest count. Calls made before Initialize go into static or member
 * storage and are used up there.
 */
#pragma once

#include "engine/core/Event.h"
#include "engine/sdk/HelpshiftSdk.h"
#include "platform/core/Module.h"

namespace Q7NPlatform
{
struct FirebaseMessageArgs;
}

namespace Q7NPlatform::HelpHelpshift
{

class HSEventsListener final : public Engine::IHelpshiftEventsListener
{
public:
    // Static, so that Create can subscribe before Initialize has made a listener.
    [[clang::no_destroy]] static inline Engine::Event<std::string> OnUnreadMessageCountReceived;

    void HandleHelpshiftEvent(const std::string& eventName, const Engine::JsonObject& eventData) override;
    void AuthenticationFailedForUser(const std::string& reason) override;
};

/// Answers Help from when it is made. Metadata and the push token wait until the platform's start has initialised it. Only phones
/// have the SDK; elsewhere an opening shows nothing.
class HelpShiftManager final : public Engine::Object, public Core::IModuleContext
{
public:
    static Engine::Ref<HelpShiftManager> Create();
    static Engine::Ptr<HelpShiftManager> Instance() { return instance; } // once it is initialised

    void Initialize() override;

    static void SetCustomMetaDataWithInitSafety(const std::string& metaKey, const std::string& metaValue);
    void SetCustomMetaData(const std::string& metaKey, const std::string& metaValue);
    Engine::JsonObject CreateConfigMap();

    void ShowHelp() { Open(&Engine::HelpshiftSdk::ShowFAQs); }
    void ShowContact() { Open(&Engine::HelpshiftSdk::ShowConversation); }

    void RegisterToken(std::string token);
    void OnMessageReceived(const FirebaseMessageArgs& e);

    // Kept as text, just as the event delivers it; "0" until the first one arrives.
    std::string UnreadMessageCount = "0";

private:
    void Open(void (Engine::HelpshiftSdk::*show)(const Engine::JsonObject&));

    [[clang::no_destroy]] static inline Engine::Weak<HelpShiftManager> instance;
    // A list of pairs instead of a map, so order and repeated keys survive until the replay.
    [[clang::no_destroy]] static inline std::vector<std::pair<std::string, std::string>> SetCustomMetaDataAfterInit;

    // False until Initialize finds a phone; RegisterToken and Open both go by it.
    bool hasSdk = false;
    Engine::JsonObject customMetaData;
    std::string receivedToken;
};

}
