// The ad network's consent form, and the shared preferences in which it leaves the player's answer.
#include "engine/core/Clock.h"
#include "engine/device/Phone.h"
#include "engine/device/SharedPreferences.h"
#include "engine/sdk/UserMessaging.h"
#include "engine/store/Folders.h"
#include "platform/core/Platform.h"
#include "sandbox/Command.h"
#include "sandbox/phone/PhoneWords.h"
#include "sandbox/phone/Sheet.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"

namespace Sandbox
{

using namespace Engine;
namespace Ump = GoogleMobileAds::Ump;

namespace
{

// Each name of preferences has one JSON file of its own in the data folder, so "game" becomes
// shared_prefs/game.json.
std::filesystem::path PreferencesPath(const std::string& file) { return Folders::Data() / "shared_prefs" / (file + ".json"); }
// The form writes here, and StandInPreferences reads the same file when asked for the app's
// identifier followed by "_preferences". The two must agree on this name, or the player's answer
// would never be found.
std::filesystem::path ConsentPath() { return PreferencesPath(Phone::Get().AppIdentifier() + "_preferences"); }
// Compares with the word the command below has stored. "fine" is stored as an empty text, so it
// cannot be asked for by name here.
bool IsConsent(std::string_view mood) { return Settings::Get("consent") == mood; }

class StandInPreferences final : public SharedPreferences
{
    using Text = const std::string&;

public:
    int getInt(Text file, Text key, int defaultValue) override { return Read(file, key, defaultValue); }
    float getFloat(Text file, Text key, float defaultValue) override { return Read(file, key, defaultValue); }
    std::string getString(Text file, Text key, Text defaultValue) override { return Read(file, key, defaultValue); }

private:
    // Reads the file anew on every call, so an answer the form has just written is seen at once.
    // The default stands in for a missing file and for a key that comes out as null. The
    // conversion is strict about kinds: IABTCF_gdprApplies is stored as a number, so getString on
    // it throws instead of giving "1".
    template <class T> static T Read(Text file, Text key, T defaultValue)
    {
        if (!std::filesystem::exists(PreferencesPath(file))) return defaultValue;
        const Json values = ParseJson(ReadFile(PreferencesPath(file)));
        return Member(values, key).is_null() ? defaultValue : boost::json::value_to<T>(Member(values, key));
    }
};

class StandInConsentForm final : public Ump::ConsentForm
{
public:
    void Show(Ump::OnDone onDone) override
    {
        // In the mood "never-shows" there is neither a sheet nor a call of onDone, so whoever
        // waits for the form goes on waiting.
        if (!IsConsent("never-shows")) Ask(std::move(onDone)).Start();
    }

private:
    // Static, and given onDone by value, so that it needs nothing of the form object while the
    // sheet is up.
    static Task<> Ask(Ump::OnDone onDone)
    {
        const Sheet::Answer answer =
            co_await Sheet::Show(
                {.style = Sheet::Style::Bottom,
                 .caption = Spoken("Consent form (stand-in)"),
                 .title = Spoken("{} asks for your consent", Phone::Get().ProductName()),
                 .message = Spoken("May we and our partners store information on this device, and use it to choose ads for you? "
                                   "You can change your mind in the game's settings."),
                 .links = {{Spoken("our partners"), "https://sandbox.invalid/pages/partners"}},
                 .positive = Spoken("Consent"),
                 .negative = Spoken("Do not consent"),
                 .isDismissible = false})
                .OrThrow();
        // Anything but the positive button counts as a refusal.
        const bool agrees = answer.kind == Sheet::Answer::Positive;
        // The folder may not exist before the first answer. A refusal is written just as consent
        // is, so Status says Obtained after either.
        std::filesystem::create_directories(ConsentPath().parent_path());
        // Each character of the two consent texts is one yes or no: ten ones agree to ten
        // purposes, ten zeros refuse them all.
        WriteFile(ConsentPath(), WriteJson(JsonObject{{"IABTCF_CmpSdkID", 1},
                                                      {"IABTCF_CmpSdkVersion", 1},
                                                      {"IABTCF_gdprApplies", 1},
                                                      {"IABTCF_PublisherCC", Settings::Country()},
                                                      {"IABTCF_PurposeConsents", agrees ? "1111111111" : "0000000000"},
                                                      {"IABTCF_VendorConsents", agrees ? "11" : "0"}},
                                           2));
        // Comes after the file is written, so that a caller who asks for Status or reads the
        // preferences from within onDone finds the new answer.
        onDone(std::nullopt);
    }
};

class StandInConsent final : public Ump::ConsentInformation
{
public:
    // Passes false because the mood "no-form" is to fail at LoadForm and not here; being offline
    // still makes this one fail.
    void Update(const Ump::ConsentRequestParameters&, Ump::OnDone onDone) override { Answer(false, std::move(onDone)).Start(); }

    Ump::ConsentStatus Status() override
    {
        // The country is asked first: where no consent is needed, neither the mood nor a file left
        // from an earlier answer changes the result.
        if (!Vorteq::Platform::IsNeedTargetingAdsAgree(Settings::Country())) return Ump::ConsentStatus::NotRequired;
        // The mood "obtained" is enough without a file. The preferences then still give their
        // defaults, since nothing was written.
        return IsConsent("obtained") || std::filesystem::exists(ConsentPath()) ? Ump::ConsentStatus::Obtained
                                                                               : Ump::ConsentStatus::Required;
    }

    void LoadForm(std::function<void(Ref<Ump::ConsentForm>, std::optional<Ump::FormError>)> onLoaded) override
    {
        // The mood is looked at now, but the answer comes a frame later, which is why onLoaded is
        // captured by copy. It gets either a form or an error, never both.
        Answer(IsConsent("no-form"), [onLoaded](const std::optional<Ump::FormError>& error)
        {
            if (error) onLoaded(nullptr, error);
            else onLoaded(New<StandInConsentForm>(), error);
        }).Start();
    }

private:
    // Waits a frame, so the callback does not run inside the call that asked. "silent" ends
    // without calling it at all. Being offline outranks a missing form: with both, the error is
    // "Error making request."
    static Task<> Answer(bool fails, Ump::OnDone onDone)
    {
        co_await Frame.Next();
        if (IsConsent("silent")) co_return;
        if (Settings::IsOffline()) onDone(Ump::FormError{"Error making request."});
        else onDone(fails ? std::optional(Ump::FormError{"No form is available."}) : std::nullopt);
    }
};

const Part consentPart([]
{
    Service<SharedPreferences>::Install(std::make_shared<StandInPreferences>());
    Service<Ump::ConsentInformation>::Install(std::make_shared<StandInConsent>());
});

const Command consentCommand("consent", "fine|silent|no-form|never-shows|obtained", "says how the consent form's SDK behaves",
                             [](const Words& words)
{
    static const Words moods{"fine", "silent", "no-form", "never-shows", "obtained"};
    if (std::ranges::find(moods, words[0]) == moods.end())
        throw std::invalid_argument(fmt::format("usage: sandbox consent {}", fmt::join(moods, "|")));
    // "fine" becomes an empty setting, which matches none of the moods tested above and so gives
    // the ordinary course.
    Settings::Set("consent", words[0] == "fine" ? "" : words[0]);
    return "consent: " + words[0];
});

}

}
