/*
 * Plays the part of a phone's notifications. What the game plans waits in a tray sorted by time; a
 * task looks twice a second for what is due, moves it to the shown ones and lets banners come
 * down. The running game keeps the tray in memory and writes it to a JSON file at the end of a
 * frame that changed it. The command reads that file, and passes its answer about permission on
 * through Settings.
 */
#include "sandbox/phone/NotificationTray.h"

#include "engine/core/Clock.h"
#include "engine/core/Program.h"
#include "engine/device/AndroidBridge.h"
#include "engine/device/Notifications.h"
#include "engine/device/Phone.h"
#include "engine/device/ProtectedStorage.h"
#include "engine/scene/Layers.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/store/Folders.h"
#include "engine/text/Text.h"
#include "sandbox/Command.h"
#include "sandbox/phone/PhoneWords.h"
#include "sandbox/phone/Sheet.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

using namespace Engine;

namespace
{

std::filesystem::path TrayFile() { return Folders::Data() / "notifications.json"; }

bool MayNotify() { return AndroidPlugin::Get().HasPermission(NotificationTray::Permission) == AndroidPlugin::PermissionGranted; }

/// Lets the latest come down from the top of the screen for a while. They take no touch.
Task<> ShowBanners(std::vector<Notification> news)
{
    [[clang::no_destroy]] static Weak<Node> shown;
    // One shade at a time: newer banners replace those still on the screen.
    if (shown) shown->Destroy();

    const Ref<Node> shade = Template::Named("PhoneNotifications")->Make(Scenes::Kept().Root());
    shown = shade;
    // Filled from the back of the list, so the latest comes first. If there are more news than
    // banners, the earliest get none.
    for (const Ref<Node>& banner : shade->Find("Screen/Top/Banners")->Children())
    {
        if (news.empty()) break;
        // Refers into the list, so the element may be removed only after its texts are set.
        const Notification& one = news.back();
        banner->Find("From")->Get<Text>()->SetText(fmt::format("{}  ·  {}", Phone::Get().ProductName(), one.time.ToString("ddd HH:mm")));
        banner->Find("Title")->Get<Text>()->SetText(one.title);
        banner->Find("Message")->Get<Text>()->SetText(one.message);
        banner->SetActive(true);
        news.pop_back();
    }
    shade->SetLayerBelow(Layers::Number("Phone"));

    co_await Frame.DelayRealTime(6);
    // A later call may have destroyed it during the wait.
    if (shade) shade->Destroy();
}

// One object serves both interfaces, so they share a tray. The static pointer lets the frame hook
// and Post reach it.
class StandInNotifications final : public LocalNotification, public NotificationCenter
{
    using Words = const std::string&;

public:
    static inline StandInNotifications* installed = nullptr;

    StandInNotifications()
    {
        installed = this;
        Watch(watching.GetToken()).Start();
    }
    ~StandInNotifications() override { installed = nullptr; }

    bool registNotification(Words message, Words title, Words fireTime, bool, int index, bool, const std::optional<std::string>&,
                            const std::optional<std::string>&) override
    {
        // Parsed before anything is removed: a time that cannot be read leaves an earlier
        // notification with this index waiting.
        const std::optional<DateTime> time = DateTime::ParseExact(fireTime, TimeFormat);
        if (!time) return false;
        // A new one replaces a waiting one of the same index, but not one already shown.
        unregistNotification(index);
        Add({index, *time, title, message});
        return true;
    }

    bool unregistNotification(int index) override
    {
        Deliver(); // on a phone these would have come while the game was away
        // Deliver may have just set the flag, which a plain assignment would lose.
        isChanged |= std::erase_if(tray.waiting, [&](const Notification& one) { return one.index == index; }) > 0;
        return true;
    }

    void Initialize(int, const Channel&) override {}
    void OpenNotificationSettings(Words channelId) override { ShowSettings(channelId).Start(); }

    NotificationPermission UserPermissionToPost() override
    {
        // Permission wins over the rest. Without it, a "deny" in the settings or a stored answer
        // means denied, and otherwise the game may still ask.
        if (MayNotify()) return NotificationPermission::Allowed;
        const bool wasAnswered = Settings::Get("notifications") == "deny" || ProtectedStorage::Get().Read(NotificationTray::Permission);
        return wasAnswered ? NotificationPermission::Denied : NotificationPermission::NotRequested;
    }

    void Add(Notification one)
    {
        // Keeps the list sorted, which Deliver relies on when it looks only at the front. Equal
        // times stay in the order they were added.
        tray.waiting.insert(std::ranges::upper_bound(tray.waiting, one.time, {}, &Notification::time), std::move(one));
        isChanged = true;
    }

    // However many changes a frame brings, it writes once, and a frame without any writes nothing.
    void Keep()
    {
        if (std::exchange(isChanged, false)) tray.Write();
    }

private:
    // Takes what is due from the front. Without permission it is dropped for good, with neither a
    // banner nor a place among the shown.
    void Deliver()
    {
        constexpr size_t mostKept = 50;
        while (!tray.waiting.empty() && tray.waiting.front().time <= DateTime::Now())
        {
            // Goes into both lists: news for the next banners, shown for the file.
            if (MayNotify()) tray.shown.push_back(news.emplace_back(tray.waiting.front()));
            // Each round adds at most one, so removing the oldest is enough: the 51st pushes out
            // the first.
            if (tray.shown.size() > mostKept) tray.shown.erase(tray.shown.begin());
            tray.waiting.erase(tray.waiting.begin());
            isChanged = true;
        }
    }

    Task<> Watch(Cancellation::Token token)
    {
        while (true)
        {
            co_await Frame.DelayRealTime(0.5, token);
            Deliver();
            // Emptied in the same step, so nothing comes down twice. This also picks up what
            // unregistNotification delivered in between.
            if (!news.empty()) ShowBanners(std::exchange(news, {})).Start();
        }
    }

    // The channel is taken by value because the sheet stays open after the caller's string may be
    // gone.
    static Task<> ShowSettings(std::string channel)
    {
        const Sheet::Answer answer = co_await Sheet::Show({.style = Sheet::Style::App,
                                                           .caption = Spoken("Settings"),
                                                           .title = Spoken("Notifications of {}", channel),
                                                           .message = Spoken(MayNotify() ? "They are allowed." : "They are blocked."),
                                                           .choices = {{Spoken("Allow")}, {Spoken("Block")}},
                                                           .negative = Spoken("Back to the game")});
        // Closing the sheet any other way leaves the permission as it was.
        if (answer.kind == Sheet::Answer::Chosen)
            ProtectedStorage::Get().Write(NotificationTray::Permission, answer.choice == 0 ? "granted" : "denied");
    }

    // Read from the last run's file, so what came due in the meantime is delivered soon after the
    // start.
    NotificationTray tray = NotificationTray::Read();
    std::vector<Notification> news; // that no banner has shown yet
    bool isChanged = false;
    Cancellation watching;
};

void KeepTheTray()
{
    if (StandInNotifications::installed) StandInNotifications::installed->Keep();
}

const Part notificationsPart([]
{
    // A static, so the frame hook is added once even if the part is set up again; it finds the
    // current object through the pointer.
    [[maybe_unused]] static const bool isKeptEachFrame = (Program::At(FrameStage::End, KeepTheTray), true);
    const auto notifications = std::make_shared<StandInNotifications>();
    Service<LocalNotification>::Install(notifications);
    Service<NotificationCenter>::Install(notifications);
}, KeepTheTray);

const Command notificationsCommand("notifications", "[allow|deny|ask]",
                                   "lists the phone's notifications, or answers whether there may be any",
                                   [](const Sandbox::Words& words) -> std::string
{
    if (!words.empty())
    {
        if (words[0] != "allow" && words[0] != "deny" && words[0] != "ask")
            throw std::invalid_argument("usage: sandbox notifications [allow|deny|ask]");
        Settings::Set("notifications", words[0]);
        return "notifications: " + words[0];
    }
    // Reads the file, not a running game's memory, and so lists the state last written.
    const NotificationTray tray = NotificationTray::Read();
    std::string text = fmt::format("{} shown, {} waiting", tray.shown.size(), tray.waiting.size());
    for (const auto& [state, list] : {std::pair("shown  ", &tray.shown), std::pair("waiting", &tray.waiting)})
        for (const Notification& one : *list)
            text += fmt::format("\n{} {}  {}  {}", state, one.time.ToString("yyyy-MM-dd HH:mm"), one.title, one.message);
    return text;
});

}

NotificationTray NotificationTray::Read()
{
    try
    {
        NotificationTray tray;
        // Without a file the tray is empty.
        if (std::filesystem::exists(TrayFile())) FromJson(tray, ParseJson(ReadFile(TrayFile())));
        return tray;
    }
    catch (const std::runtime_error&)
    {
        // A file that fails with a runtime_error counts as an empty tray; other exceptions pass
        // through.
        return {};
    }
}

void NotificationTray::Write() const { WriteFile(TrayFile(), WriteJson(ToJson(*this), 2)); }

void NotificationTray::Post(std::string title, std::string message)
{
    // Due at once, so the next Deliver takes it. With no service installed the message is lost.
    if (StandInNotifications::installed) StandInNotifications::installed->Add({-1, DateTime::Now(), std::move(title), std::move(message)});
}

}
