/*
 * Plays the Android side of a phone for a game that runs in a window: dialogs, sharing, pictures,
 * permissions, memory and facts about the device. A request that needs the user's answer becomes a
 * Sheet and goes through Ask, which takes the current listener along and replies to it when the
 * sheet closes. The listener is used up by that, so the game has to set one before each such
 * request. Answers about permissions and the advertising id lie in ProtectedStorage, while
 * listener and volume live in memory. Some settings act from outside: "notifications" overrules a
 * stored permission, and "memory" triggers a warning.
 */
#include "engine/core/Encoding.h"
#include "engine/core/Program.h"
#include "engine/device/AndroidBridge.h"
#include "engine/device/Phone.h"
#include "engine/device/ProtectedStorage.h"
#include "engine/drawing/Camera.h"
#include "engine/store/Folders.h"
#include "sandbox/phone/NotificationTray.h"
#include "sandbox/phone/PhoneWords.h"
#include "sandbox/phone/Sheet.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"

#include <fstream>
#include <unistd.h>

namespace Sandbox
{

using namespace Engine;

namespace
{

using Listener = std::shared_ptr<NativeInterfaceListener>;
using Answer = Sheet::Answer;

AndroidPlugin::Point ScreenPixels() { return {int(Screen::Size().x), int(Screen::Size().y)}; }

// Used by the plugin and by startActivity. The two targets are there to be picked; nothing is
// handed to them.
Sheet ShareSheet(const std::string& title, const std::string& message)
{
    return {.style = Sheet::Style::Bottom,
            .caption = Spoken("Share"),
            .title = title,
            .message = message,
            .choices = {{Spoken("Messages")}, {Spoken("Mail")}},
            .negative = Spoken("Cancel")};
}

/// A sky over a meadow, for camera and album alike.
std::string SaveSnapshot(int width, int height, const std::string& fileName)
{
    // A size of 0 or less becomes 1 and one above 2048 becomes 2048, each side by itself: 4096 x
    // 1024 is saved as 2048 x 1024.
    Picture picture{std::clamp(width, 1, 2048), std::clamp(height, 1, 2048)};
    // Rows are appended from y = 0 on, the first third of them green: at a height of 300 these are
    // the rows 0 to 99. The division rounds down, so a picture less than three rows high is all
    // blue.
    for (int y = 0; y < picture.height; ++y)
        picture.pixels.insert(picture.pixels.end(), size_t(picture.width),
                              y < picture.height / 3 ? Color32{120, 200, 110, 255} : Color32{150, 205, 250, 255});
    // Just the last part of the name is used, so "a/b.png" lands in pictures as "b.png". A whole
    // absolute path would replace the folder on its left.
    const std::filesystem::path file = Folders::Data() / "pictures" / std::filesystem::path(fileName).filename();
    std::filesystem::create_directories(file.parent_path());
    WriteFile(file, picture.ToPng());
    return file.string();
}

class StandInPlugin final : public AndroidPlugin
{
    using Text = const std::string&;

public:
    void setListener(Listener value) override { listener = std::move(value); }

    void showAlert(Text title, Text message, Text positiveButton, Text negativeButton) override
    {
        Alert({.title = title, .message = message, .positive = positiveButton, .negative = negativeButton});
    }

    void showAlertWithLinks(Text title, Text message, const std::vector<std::string>& linkTexts, const std::vector<std::string>& urls,
                            Text positiveButton) override
    {
        Sheet sheet{.title = title, .message = message, .positive = positiveButton};
        // Texts and addresses are paired by index, and the shorter list decides: three texts with
        // two addresses give two links.
        for (size_t i = 0; i < std::min(linkTexts.size(), urls.size()); ++i) sheet.links.push_back({linkTexts[i], urls[i]});
        Alert(sheet);
    }

    void showShare(Text title, Text message) override
    {
        // The flag says that nothing was shared: it is false when a target was chosen and true for
        // Cancel or a dismissed sheet.
        Ask(ShareSheet(title, message), [](auto& to, Answer answer) { to.showShareClosed(answer.kind != Answer::Chosen); });
    }

    void takePhoto(int width, int height, Text fileName) override
    {
        Ask({.style = Sheet::Style::App, .title = Spoken("Camera"), .positive = Spoken("Take the photo"), .negative = Spoken("Cancel")},
            [=](auto& to, Answer answer)
        {
            if (answer.kind == Answer::Positive) to.takePhotoSucceeded(SaveSnapshot(width, height, fileName));
            else to.takePhotoCanceled();
        });
    }

    void selectAlbum(int width, int height, Text fileName) override
    {
        Ask({.style = Sheet::Style::App, .title = Spoken("Photos"), .choices = {{Spoken("Meadow")}}, .negative = Spoken("Cancel")},
            [=](auto& to, Answer answer)
        {
            if (answer.kind == Answer::Chosen) to.selectAlbumSucceeded(SaveSnapshot(width, height, fileName));
            else to.selectAlbumCanceled();
        });
    }

    void grantPermission(Text permission) override
    {
        // Notifications get a question of their own; for another permission its raw name is shown
        // as the message.
        const bool isNotifications = permission == NotificationTray::Permission;
        const std::string question =
            Spoken(isNotifications ? "Allow {} to send you notifications?" : "Allow {} this?", Phone::Get().ProductName());
        Ask({.title = question,
             .message = isNotifications ? "" : permission,
             .positive = Spoken("Allow"),
             .negative = Spoken("Don't allow")},
            [=](auto& to, Answer answer)
        {
            // A dismissed sheet is no answer: what was stored before stays as it is. The
            // permission's name is the key under which HasPermission looks it up.
            if (answer.kind != Answer::Dismissed)
                ProtectedStorage::Get().Write(permission, answer.kind == Answer::Positive ? "granted" : "denied");
            // The listener can't tell a refusal from a dismissed sheet, as both arrive as
            // PermissionOpen.
            to.OnPermissionGranted(answer.kind == Answer::Positive ? PermissionGranted : PermissionOpen);
        });
    }
    int HasPermission(Text permission) override
    {
        // The setting counts for notifications alone, and only as "allow" or "deny". With another
        // value, or for another permission, the stored answer decides, and one that was never
        // given reads as PermissionOpen.
        const std::string set = permission == NotificationTray::Permission ? Settings::Get("notifications") : "";
        if (set == "allow" || set == "deny") return set == "allow" ? PermissionGranted : PermissionOpen;
        return ProtectedStorage::Get().Read(permission) == "granted" ? PermissionGranted : PermissionOpen;
    }

    bool init() override { return true; }

    bool CanOpenURL(Text url) override
    {
        return std::ranges::any_of(std::array{"http://", "https://", "mailto:", "market://"},
                                   [&](auto scheme) { return url.starts_with(scheme); });
    }
    void OpenURL(Text url) override { Phone::Get().OpenURL(url); }
    void OpenStore(Text appid) override { OpenURL("market://details?id=" + EscapeUrl(appid)); }

    Point GetDeviceSize() override { return ScreenPixels(); }
    int GetBundleVersionCode() override
    {
        // The dots are taken out and the rest is read as one number: "1.2.3" gives 123. std::stoi
        // throws if no digit is left at the start.
        std::string digits = Phone::Get().AppVersion();
        std::erase(digits, '.');
        return std::stoi(digits);
    }
    std::string GetWebViewVersion() override { return "120.0.0.0"; }

    int64_t getPSS() override { return getRSS(); }
    int64_t getRSS() override
    {
        // The second number in statm is the count of resident pages. Times the page size it is
        // bytes, and the shift by 20 makes whole megabytes: 51200 pages of 4096 bytes are 200.
        int64_t pages = 0, residentPages = 0;
        std::ifstream("/proc/self/statm") >> pages >> residentPages;
        return residentPages * sysconf(_SC_PAGESIZE) >> 20;
    }
    int64_t getTotalMemoryByMegabytes() override { return Phone::Get().SystemMemory(); }
    int64_t getAvailableMemoryByMegabytes() override { return getTotalMemoryByMegabytes() / 2; }

    /// Taking memory from the phone makes it ask for some back.
    void SetListener(std::shared_ptr<MemoryListener> memoryListener) override
    {
        constexpr int runningLow = 10;
        // Removing the earlier subscription first keeps it at one, so a new listener replaces the
        // old one instead of being warned beside it.
        Settings::OnChanged.Remove(*subscriber);
        Settings::OnChanged.Add(*subscriber, [this, memoryListener](const std::string& name)
        {
            if (name == "memory") memoryListener->onTrimMemory(runningLow, std::to_string(getPSS()));
        });
    }

    int GetMediaVolume() override { return volume; }
    void SetMediaVolume(int value) override { volume = std::clamp(value, 0, 15); }

    // No service is left that would draw this button.
    void makePlusOneButton(Text, int, int, int, int) override {}
    void removePlusOneButton() override {}

private:
    using Reply = std::function<void(NativeInterfaceListener&, Answer)>;

    // The slot is emptied before the sheet is shown. A listener set while the sheet is open
    // therefore belongs to the next request, and this answer can't reach it.
    void Ask(Sheet sheet, Reply reply) { ShowAndReply(std::move(sheet), std::exchange(listener, nullptr), std::move(reply)).Start(); }
    // Static and with everything passed by value, so the wait for the user holds its own sheet,
    // listener and reply and does not touch the plugin.
    static Task<> ShowAndReply(Sheet sheet, Listener to, Reply reply)
    {
        const Answer answer = co_await Sheet::Show(std::move(sheet));
        // Without a listener the sheet is shown all the same and its answer is dropped.
        if (to) reply(*to, answer);
    }

    void Alert(const Sheet& sheet)
    {
        // The sheet is copied into the reply because the listener is told the label of the button,
        // not its place: with "Yes" and "No", pressing the second one reports "No".
        Ask(sheet, [sheet](auto& to, Answer answer)
        {
            if (answer.kind == Answer::Dismissed) to.alertButtonCanceled();
            else to.alertButtonClicked(answer.kind == Answer::Positive ? sheet.positive : sheet.negative);
        });
    }

    Listener listener;
    Ref<Object> subscriber = New<Object>();
    int volume = 10;
};

class StandInAndroid final : public AndroidSystem
{
public:
    /// A phone of about five inches, however large the window is.
    DisplayMetrics getMetrics() override { return {720, 1280, Phone::Get().ScreenDpi(), Phone::Get().ScreenDpi()}; }
    AndroidPlugin::Point RootViewSize() override { return ScreenPixels(); }
    int SdkInt() override { return 34; }
    int getNumberOfCameras() override { return 2; }
    bool hasSystemFeature(const std::string& feature) override
    {
        return feature == "android.hardware.touchscreen" || feature == "android.hardware.camera";
    }

    std::optional<std::string> getAdvertisingIdInfo() override
    {
        ProtectedStorage& storage = ProtectedStorage::Get();
        // The id is made at the first request and read from the storage afterwards, so it stays
        // the same between runs.
        if (!storage.Read("advertising_id")) storage.Write("advertising_id", NewGuid());
        return storage.Read("advertising_id");
    }
    std::string SecureSetting(const std::string& name) override { return name == "advertising_id" ? *getAdvertisingIdInfo() : ""; }

    void startActivity(const Intent& intent) override
    {
        // A copy, because operator[] adds missing entries and the intent is const. An extra that
        // is missing becomes an empty text; the line break before the stream is put in regardless.
        auto extras = intent.extras;
        // Nobody waits for this sheet, so what the user picks has no effect.
        Sheet::Show(ShareSheet(extras["EXTRA_TITLE"], extras["EXTRA_TEXT"] + "\n" + extras["EXTRA_STREAM"])).Start();
    }

    void moveTaskToBack(bool) override { Program::Quit(); } // there is no home screen behind a window
};

const Part standInAndroid([]
{
    Service<AndroidPlugin>::Install(std::make_shared<StandInPlugin>());
    Service<AndroidSystem>::Install(std::make_shared<StandInAndroid>());
});

}

}
