#pragma once

#include "engine/core/Describe.h"
#include "engine/core/Event.h"
#include "engine/core/Task.h"

#include <map>
#include <set>

namespace Vorteq
{

/// Asks the profile service for the device's user level and for the operators' messages: at the start, and on each return from the
/// background. A message is shown as the system's alert until it has been confirmed; that gives what it holds, once.
class ControlCenter
{
public:
    using Values = std::map<std::string, std::string>;

    struct Msg
    {
        DESCRIBE_RECORD(Msg, idx, title, desc, source, item, amount, needAck, url)

        std::string idx;
        std::string title, desc; // escaped as in an address
        std::string source; // "shop", or "inventory" as when it is empty
        std::string item, amount, needAck, url;

        std::string ToString() const { return fmt::format("{}_{} : {} ({}:{} {}EA)", idx, title, desc, source, item, amount); }
    };
    struct Data
    {
        DESCRIBE_RECORD(Data, protocolVer, userLv, message)

        std::string protocolVer;
        int userLv = 0;
        std::vector<Msg> message;
    };

    static constexpr const char *protocolVersion = "2.1", *PushWithoutIdx = "fbmessage";

    /// While anybody listens there are no alerts; who shows the message calls UseMessage.
    [[clang::no_destroy]] static inline Engine::Event<Msg> OnMessageArrived;

    /// False without a network, and while another fetch runs.
    static Engine::Task<bool> GetControlCenterInfo();
    static void UseMessage(const Msg& msg);

    /// "UserLv" counts only on a tester's device: anybody can send a link.
    static void OnDeepLink(const std::string& host, const Values& queryParams);
    /// What it holds is given once for each idx; a push without one gives each time.
    static void OnFIRMessageReceived(const Values& pushData, const std::string& notificationTitle, const std::string& notificationBody);

private:
    static Engine::Task<> Fetch();
    static std::optional<Data> ParseControlCenterInfo(const std::string& json);
    static void ValidateMessage(Data& data);
    static void InvokeMessageCallback(const Msg& msg);
    static void ShowAlert(const Msg& msg);

    static inline bool isDataDownLoading = false;
    static inline std::set<std::string> openAlerts; // by idx
};

}
