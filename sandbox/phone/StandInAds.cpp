// The ad network: a card that counts down, and a banner. Each request is a line of ad-requests.log in the phone's data folder.
#include "engine/core/Calendar.h"
#include "engine/core/Clock.h"
#include "engine/core/Encoding.h"
#include "engine/device/GraphicsChip.h"
#include "engine/device/Phone.h"
#include "engine/interface/Button.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/sdk/AudienceNetwork.h"
#include "engine/sdk/MobileAds.h"
#include "engine/store/Folders.h"
#include "engine/text/Text.h"
#include "sandbox/Command.h"
#include "sandbox/phone/PhoneWords.h"
#include "sandbox/phone/Sheet.h"
#include "sandbox/Sandbox.h"
#include "sandbox/Settings.h"

#include <fstream>

namespace Sandbox
{

using namespace Engine;
namespace Ads = GoogleMobileAds;

namespace
{

constexpr double adLifeSeconds = 3600;
constexpr const char *adAdapter = "sandbox.StandInAdapter", *advertiserUrl = "https://sandbox.invalid/lemonade";

// Reads the setting at each call, so a new mood counts from the next question on, even for ads
// already loaded.
bool AreAds(std::string_view mood) { return Settings::Get("ads") == mood; }

void NoteAdRequest(const std::string& line)
{
    // An output stream creates the file but not its folder.
    std::filesystem::create_directories(Folders::Data());
    std::ofstream(Folders::Data() / "ad-requests.log", std::ios::app) << line << '\n';
}

/// Why the request was not filled; nothing when it was.
Task<std::optional<Ads::AdError>> FillAdRequest(std::string key, Ads::AdRequest request)
{
    // The extras follow the key in the log: a key "k" with npa set to 1 is written as "k npa=1".
    for (const auto& [name, value] : request.Extras) key += fmt::format(" {}={}", name, value);
    NoteAdRequest(key);
    // The request is logged before the wait, so it is in the log whether or not it is filled.
    co_await Frame.DelayRealTime(AreAds("late") ? 20 : 0.5);
    // Asked after the wait, so a connection lost in the meantime fails the request too. Being
    // offline goes before the mood.
    if (Settings::IsOffline()) co_return Ads::AdError{"Network error"};
    co_return AreAds("no-fill") ? std::optional(Ads::AdError{"No fill"}) : std::nullopt;
}

Ads::ResponseInfo NewAdResponse() { return {NewGuid(), adAdapter, {{"1", "Sandbox", adAdapter, "1-1", "Lemonade", 500}}}; }

// An ad for one showing. It can be shown while it is unused, younger than its life, and of the
// edition in which it was loaded.
class StandInFullScreenAd final : public Ads::FullScreenAd
{
public:
    explicit StandInFullScreenAd(bool isRewarded) : isRewarded(isRewarded) {}

    std::optional<Ads::ResponseInfo> GetResponseInfo() const override { return response; }
    // Only marks the ad as used; the object lives on for those who still hold it.
    void Destroy() override { isUsed = true; }
    bool CanShowAd() const override { return !isUsed && Monotonic::Seconds() < expiry && edition == Settings::Get("ads-edition"); }
    void Show(std::function<void()> onRewarded) override { ShowCard(std::move(onRewarded)).Start(); }

private:
    Task<> ShowCard(std::function<void()> onRewarded)
    {
        // Must be asked before the ad is marked as used, since a used ad cannot be shown.
        const bool canShow = CanShowAd() && !AreAds("fail-to-show");
        // Set before the delay, so a second Show in that time fails instead of opening another
        // card. An attempt that fails uses the ad up as well.
        isUsed = true;
        co_await Frame.DelayRealTime(0.2);
        if (!canShow) co_return OnAdFullScreenContentFailed(Ads::AdError{"The ad could not be shown"});

        OnAdFullScreenContentOpened();
        OnAdImpressionRecorded();
        // A paid video counts as watched, so both come only at the end.
        const auto onEnd = [this, onRewarded]
        {
            if (onRewarded) onRewarded();
            OnAdPaid(Ads::AdValue{Ads::PrecisionType::PublisherProvided, isRewarded ? 20000 : 8000, "USD"});
        };
        // Returns when the card is closed, by whichever way; the answer is not looked at. The
        // message holds the same translated "Learn more" as the link, which is how the view finds
        // the part to underlay with it. Having a link also keeps a touch beside the card from
        // closing it.
        co_await Sheet::Show({.style = Sheet::Style::App,
                              .caption = Spoken(isRewarded ? "Rewarded video (stand-in)" : "Interstitial (stand-in)"),
                              .title = Spoken("Sunny Lemonade"),
                              .message = Spoken("Freshly squeezed, and entirely made up.") + "\n" + Spoken("Learn more"),
                              .links = {{Spoken("Learn more"), advertiserUrl, [this] { OnAdClicked(); }}},
                              .positive = Spoken("Close"),
                              .negative = Spoken("Skip"),
                              .picture = "PhoneAdPicture",
                              .countdown = int(Settings::GetNumber("ad-length", 5)),
                              .onCountedDown = onEnd})
            .OrThrow();
        // In this mood the card still goes away, but the game is not told.
        if (!AreAds("never-close")) OnAdFullScreenContentClosed();
    }

    bool isRewarded, isUsed = false;
    Ads::ResponseInfo response = NewAdResponse();
    // Both this and the edition are taken when the object is made, which is when the request was
    // filled, so the life counts from the loading.
    double expiry = Monotonic::Seconds() + adLifeSeconds;
    std::string edition = Settings::Get("ads-edition");
};

// Heights in points; sizes not named here get 50.
int BannerPoints(Ads::AdSize size)
{
    return size == Ads::AdSize::MediumRectangle ? 250 : size == Ads::AdSize::Leaderboard ? 90 : size == Ads::AdSize::IABBanner ? 60 : 50;
}

class StandInBannerSizes final : public Ads::AdMobHelper
{
public:
    // One point is one pixel at 160 dpi, so a banner of 50 points is 100 pixels high at 320 dpi. A
    // fraction is cut off.
    int GetBannerHeightInPixel(Ads::AdSize size) override { return int(float(BannerPoints(size)) * Phone::Get().ScreenDpi() / 160); }
};

class StandInBanner final : public Ads::BannerView
{
public:
    StandInBanner(std::string key, Ads::AdSize size, Ads::AdPosition position)
        : key(std::move(key)), view(Template::Named("PhoneBanner")->Make(Scenes::Kept().Root()))
    {
        Node& strip = *view->Find("Strip");
        // Anchors and pivot share one edge, so the strip grows from there into the screen. It is
        // stretched from side to side, which is why its own width below is 0.
        const float edge = position == Ads::AdPosition::Top ? 1 : 0;
        strip.SetAnchors({0, edge}, {1, edge});
        strip.SetPivot({0.5f, edge});
        strip.SetAnchoredPosition({});
        // Asks the same helper as the game does, so the strip is as high as the game is told.
        strip.SetSizeDelta({0, float(Ads::AdMobHelper::Get().GetBannerHeightInPixel(size))});
        strip.GetBelow<Text>(true)->SetText(fmt::format("<b>{}</b>  ·  {}", Spoken("Sunny Lemonade"), Spoken("a stand-in banner")));
        strip.Get<Button>()->Clicked.Add(*this, [this]
        {
            OnAdClicked();
            Phone::Get().OpenURL(advertiserUrl);
        });
    }

    std::optional<Ads::ResponseInfo> GetResponseInfo() const override { return response; }
    void LoadAd(const Ads::AdRequest& request) override { Fill(request).Start(); }
    void Hide() override
    {
        // The view is gone once the banner has been destroyed.
        if (view) view->SetActive(false);
    }
    void Show() override
    {
        view->SetActive(true);
        // The first showing after each filled request counts, and later ones do not. Without a
        // response the first test already returns, so showing too early does not use up the
        // payment.
        if (!response || std::exchange(isPaidFor, true)) return;
        OnAdImpressionRecorded();
        OnAdPaid(Ads::AdValue{Ads::PrecisionType::Estimated, 400, "USD"});
    }
    void Destroy() override
    {
        if (view) view->Destroy();
    }

private:
    Task<> Fill(Ads::AdRequest request)
    {
        // When a new request fails, the earlier response and its paid state stay as they are.
        if (const auto error = co_await FillAdRequest(key, std::move(request)).OrThrow()) co_return OnBannerAdLoadFailed(*error);
        response = NewAdResponse();
        // A new ad in the same banner can be paid for again.
        isPaidFor = false;
        OnBannerAdLoaded();
    }

    std::string key;
    Weak<Node> view;
    std::optional<Ads::ResponseInfo> response;
    bool isPaidFor = false;
};

/// Its ads have no sound, and all its events come on the main thread.
class StandInAds final : public Ads::MobileAds
{
public:
    void SetRaiseAdEventsOnMainThread(bool) override {}
    void SetiOSAppPauseOnBackground(bool) override {}
    void SetApplicationVolume(float) override {}
    void SetApplicationMuted(bool) override {}

    void Initialize(std::function<void(const AdapterStatusMap&)> onDone) override
    {
        // The answer comes a frame later and not from within Initialize. In the mood "never-start"
        // the callback is dropped.
        if (!AreAds("never-start")) ExecuteInUpdate([onDone] { onDone({{adAdapter, AdapterState::Ready}}); });
    }
    void ExecuteInUpdate(std::function<void()> action) override { RunNextFrame(std::move(action)).Start(); }

    void LoadRewardedAd(const std::string& key, const Ads::AdRequest& request, LoadCallback callback) override
    {
        Load(true, key, request, std::move(callback)).Start();
    }
    void LoadInterstitialAd(const std::string& key, const Ads::AdRequest& request, LoadCallback callback) override
    {
        Load(false, key, request, std::move(callback)).Start();
    }
    Ref<Ads::BannerView> CreateBannerView(const std::string& key, Ads::AdSize size, Ads::AdPosition position) override
    {
        return New<StandInBanner>(key, size, position);
    }

private:
    // Holds the action by value, as it has to last until the next frame.
    static Task<> RunNextFrame(std::function<void()> action)
    {
        co_await Frame.Next();
        action();
    }

    // Takes copies, because the caller's references may be gone when the wait is over. The
    // callback gets either an ad or an error, not both.
    static Task<> Load(bool isRewarded, std::string key, Ads::AdRequest request, LoadCallback callback)
    {
        if (const auto error = co_await FillAdRequest(std::move(key), std::move(request)).OrThrow()) callback(nullptr, error);
        else callback(New<StandInFullScreenAd>(isRewarded), std::nullopt);
    }
};

class StandInAudienceNetwork final : public AudienceNetwork
{
public:
    // The short form goes through the long one with zeros, so both leave the same kind of line in
    // the log.
    void setDataProcessingOptions(const std::vector<std::string>& options) override { setDataProcessingOptions(options, 0, 0); }
    void setDataProcessingOptions(const std::vector<std::string>& options, int country, int state) override
    {
        NoteAdRequest(fmt::format("audience network options: {} {} {}", fmt::join(options, ","), country, state));
    }
};

class StandInGraphicsChip final : public GraphicsChip
{
public:
    bool SupportsAstc(int) override { return !AreAds("no-astc"); }
};

const Part adsPart([]
{
    Service<Ads::MobileAds>::Install(std::make_shared<StandInAds>());
    Service<Ads::AdMobHelper>::Install(std::make_shared<StandInBannerSizes>());
    Service<AudienceNetwork>::Install(std::make_shared<StandInAudienceNetwork>());
    Service<GraphicsChip>::Install(std::make_shared<StandInGraphicsChip>());
});

const Command adsCommand("ads", "fine|late|no-fill|fail-to-show|never-close|never-start|no-astc", "says how the ad network behaves",
                         [](const Words& words)
{
    static const Words moods{"fine", "late", "no-fill", "fail-to-show", "never-close", "never-start", "no-astc"};
    // Checked before anything is stored, so a mistyped mood leaves the old one in force.
    if (std::ranges::find(moods, words[0]) == moods.end())
        throw std::invalid_argument(fmt::format("usage: sandbox ads {}", fmt::join(moods, "|")));
    // The usual behaviour is stored as an empty setting, which matches none of the moods asked for
    // above.
    Settings::Set("ads", words[0] == "fine" ? "" : words[0]);
    return "ads: " + words[0];
});

const Command expireAdsCommand("expire-ads", "", "lets the ads that are loaded expire, as they do after an hour", [](const Words&)
{
    // Ads remember the edition of their loading: after a step from 2 to 3 those of 2 can no longer
    // be shown, while new ones carry 3. The clock is not touched.
    Settings::Set("ads-edition", std::to_string(Settings::GetNumber("ads-edition") + 1));
    return "the loaded ads have expired";
});

const Command adLengthCommand("ad-length", "SECONDS", "says how long an ad plays", [](const Words& words)
{
    // At least one second, because a sheet with a countdown of 0 does not count at all and would
    // never give the reward.
    Settings::Set("ad-length", std::to_string(std::max(Command::Number(words[0]), 1)));
    return "an ad plays for " + words[0] + " seconds";
});

}

}
