/*
 * Answers the game's questions about the device from the package's App.json, the sandbox's
 * settings, the build target and a few fixed values. The package is read once, but settings are
 * read at each call, so what a command changes shows in the next answer. Opening an address only
 * puts up a sheet, while copied text goes both to a setting and to the window's clipboard. The
 * commands at the end write the settings that the phone's methods read.
 */
#include "engine/core/Digest.h"
#include "engine/device/Clipboard.h"
#include "engine/device/DeviceLanguage.h"
#include "engine/device/Phone.h"
#include "engine/drawing/Window.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "foundation/utility/Define.h"
#include "sandbox/Command.h"
#include "sandbox/phone/PhoneWords.h"
#include "sandbox/phone/Sheet.h"
#include "sandbox/phone/WebPages.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"

#include <fmt/ranges.h>

namespace Sandbox
{

using namespace Engine;

namespace
{

/// Its package is assets/App.json; the rest is as the sandbox's settings have it.
class StandInPhone final : public Phone
{
public:
    std::string AppIdentifier() override { return OfPackage("identifier"); }
    // The setting outranks the package, whose version is only the fallback.
    std::string AppVersion() override { return Settings::Get("app-version", OfPackage("version")); }
    std::string ProductName() override { return OfPackage("productName"); }

    RuntimePlatform Runtime() override
    {
        using Define = Q7NModule::Utility::Define;
        // Comes before the build target, so an Android build can call itself an iPhone.
        // OperatingSystem asks Runtime too and then changes with it.
        if (Settings::Get("system") == "ios") return RuntimePlatform::IPhonePlayer;
        // There is no default, so that a compiler can warn when a target is added here and not
        // handled; until then such a target would count as Linux.
        switch (Define::Target)
        {
        case Define::BuildTarget::Android: return RuntimePlatform::Android;
        case Define::BuildTarget::IOS: return RuntimePlatform::IPhonePlayer;
        case Define::BuildTarget::OSX: return RuntimePlatform::OSXPlayer;
        case Define::BuildTarget::Windows: return RuntimePlatform::WindowsPlayer;
        case Define::BuildTarget::Linux: break;
        }
        return RuntimePlatform::LinuxPlayer;
    }
    std::string OperatingSystem() override { return Runtime() == RuntimePlatform::Android ? "Android OS 14 / API-34" : "Sandbox OS"; }
    std::string DeviceModel() override { return "Sandbox Phone"; }
    // Made from the path of the data folder: the same folder keeps its id from start to start, and
    // two folders pass for two phones. The 16 bytes of the digest give 32 hex digits.
    std::string DeviceUniqueIdentifier() override { return fmt::format("{:02x}", fmt::join(Md5(Folders::Data().string()), "")); }
    int SystemMemory() override { return int(Settings::GetNumber("memory", 6144)); }
    float ScreenDpi() override { return 280; }

    std::string Country() override { return Settings::Country(); }
    std::string Language() override
    {
        // LANG counts only if it begins with a small letter, which leaves out "C", "POSIX" and an
        // empty one; these give "en". A language in the settings outranks it.
        const char* users = std::getenv("LANG");
        const std::string tag = Settings::Get("language", users && std::islower(users[0]) ? users : "en");
        // Keeps what stands before the first separator: "de_DE.UTF-8" gives "de". A tag without
        // one, such as "fr", is kept whole.
        return tag.substr(0, tag.find_first_of("-_.@"));
    }

    NetworkReachability InternetReachability() override
    {
        return Settings::IsOffline() ? NetworkReachability::NotReachable : NetworkReachability::ReachableViaLocalAreaNetwork;
    }

    void OpenURL(const std::string& url) override
    {
        const char* app = url.starts_with("http")      ? "Browser"
                          : url.starts_with("mailto:") ? "Mail"
                          : url.starts_with("fb:")     ? "Social app"
                                                       : "App store";
        // Null when the sandbox has no page for the address; the sheet then names the app and
        // shows a general text.
        const WebPage* page = WebPage::At(url);
        // Started and not awaited, so OpenURL returns while the sheet is still up.
        Sheet::Show({.style = Sheet::Style::App,
                     .caption = url,
                     .title = page ? std::string(page->title) : Spoken(app),
                     .message = page ? std::string(page->text)
                                     : Spoken("A real phone would open this address now. The game waits in the background."),
                     .positive = Spoken("Back to the game")})
            .Start();
    }

private:
    // Throws unless the package holds a string of that name, so App.json must have identifier,
    // version and productName.
    std::string OfPackage(std::string_view name) const { return std::string(Member(package, name).as_string()); }

    const Json package = ParseJson(Resources::ReadText("App.json"));
};

class StandInClipboard final : public Clipboard
{
public:
    void SetText(const std::string& text) override
    {
        Settings::Set("clipboard", text); // where tests look
        Window::CopyText(text);
    }
};

const Part standInPhone([]
{
    Service<Clipboard>::Install(std::make_shared<StandInClipboard>());
    Service<Phone>::Install(std::make_shared<StandInPhone>());
    // Only a language from the settings is applied, not one from LANG, and only at installing. A
    // later change reaches Language() but not the system language set here.
    if (const std::string tag = Settings::Get("language"); !tag.empty()) SetSystemLanguage(LanguageOfTag(tag));
});

const Command memoryCommand("memory", "MEGABYTES", "gives the phone so much memory", [](const Words& words)
{
    // Parsed first and stored as a plain number, which is how SystemMemory reads it back.
    Settings::Set("memory", std::to_string(Command::Number(words[0])));
    return "the phone has " + words[0] + " MB";
});

const Command systemCommand("system", "ios|built", "lets the phone say that it runs iOS, whatever the game was built for",
                            [](const Words& words)
{
    if (words[0] != "ios" && words[0] != "built") throw std::invalid_argument("usage: sandbox system ios|built");
    // "built" clears the setting, and Runtime falls through to the build target again.
    Settings::Set("system", words[0] == "ios" ? "ios" : "");
    return "system: " + words[0];
});

const Command appVersionCommand("app-version", "VERSION", "lets the game start as another version: 27.0101.00", [](const Words& words)
{
    Settings::Set("app-version", words[0]);
    return "the app's version is " + words[0];
});

}

}
