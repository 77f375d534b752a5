/*
 * Keeps facts about the installation, the player's level, country, sessions and frame rate,
 * largely in the store, with some values cached in static fields for the run. Init restores the
 * user level, starts the country lookup without waiting for it, compares versions and sets the
 * session clocks. SetUserLv passes the level on to the log switches and then tells its listeners.
 * The session methods measure from two marks in game time, one for the running session and one for
 * the daily total.
 */
#include "platform/core/Profile.h"

#include "engine/core/Clock.h"
#include "engine/core/Encoding.h"
#include "engine/device/Phone.h"
#include "engine/store/Store.h"
#include "foundation/config/Configuration.h"
#include "foundation/logging/Debugger.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/DisposeGuard.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/core/Platform.h"
#include "platform/network/VorteqRequest.h"

#include <boost/algorithm/string/replace.hpp>

namespace Vorteq
{

using namespace Engine;
using Q7NPlatform::Diagnostics::Q7NLogger;

namespace
{

constexpr const char *userLvKey = "Profile.userLv", *countryKey = "Profile.country", *installTimePattern = "yyyy-MM-dd HH:mm:ss' GMT'";

/// Whether the key holds today's date already; afterwards it does.
bool TurnToToday(std::string_view dateKey)
{
    // The first call of a day rewrites the key, so just that call returns false. Each daily value
    // therefore needs a date key of its own; with a shared one, the first value to ask would use
    // up the other's reset.
    const std::string today = DateTime::UtcNow().ToString("yyyy-MM-dd");
    if (Store::Main().GetString(dateKey) == today) return true;
    Store::Main().SetString(dateKey, today);
    return false;
}

/// Nothing for a reply that names none; one of another shape is reported too.
std::optional<std::string> CountryOf(const std::string& reply)
{
    try
    {
        const Json json = ParseJson(reply);
        const Json* country = json.as_object().if_contains("country");
        // A null country becomes an empty text, which SetUserCountry turns into the default. A
        // reply without the field gives nothing, and the stored country stays.
        if (country) return country->is_null() ? "" : std::string(country->as_string());
    }
    catch (const std::exception&)
    {
        Q7NLogger::LogError(std::current_exception());
    }
    return std::nullopt;
}

}

Task<> Profile::Init(Progress progress)
{
    // Comes first so that the log switches are set before the later steps write to the log.
    SetUserLv(Store::Main().GetInt(userLvKey, userLv));
    GetUserCountry().Start();
    CheckCurrentVersion();
    UpdateSessionStartTime();
    UpdateExtraDailySessionTime();
    progress.Report(1);
    co_return;
}

std::string Profile::VID()
{
    if (vid) return *vid;
    // An empty answer is cached as well, so the device is asked once and the warning appears once.
    vid = NativeInterface::VendorIdentifier();
    if (vid->empty()) Q7NLogger::LogWarning("Profile.VID not found");
    return *vid;
}

std::string Profile::UUID()
{
    if (uuid) return *uuid;
    // Created on first use and kept in the store, so later runs get the same identifier.
    if (!Store::Main().HasKey("UUID")) Store::Main().SetString("UUID", NewGuid() + "_GUID");
    return uuid.emplace(Store::Main().GetString("UUID"));
}

std::string Profile::InstallVersion()
{
    // Without a stored value, the version running now is recorded as the installed one. This has
    // to happen before an update to be true to its name, and CheckCurrentVersion brings it about
    // on the first start through OldVersion().
    if (!installVersion) SetInstallVersion(Store::Main().GetString("InstallVersion", CurrentVersion()));
    return *installVersion;
}

void Profile::SetInstallVersion(const std::string& value)
{
    installVersion = value;
    Store::Main().SetString("InstallVersion", value);
}

std::string Profile::CurrentVersion() { return Phone::Get().AppVersion(); }

std::string Profile::OldVersion()
{
    // Cached for the run, because CheckCurrentVersion overwrites the key. On a first start it
    // falls back to the install version, which equals the current one, so no change is seen.
    if (!oldVersion) oldVersion = Store::Main().GetString("CurrentVersion", InstallVersion());
    return *oldVersion;
}

void Profile::CheckCurrentVersion()
{
    if (IsVersionChanged())
    {
        Q7NLogger::Log("Profile.OnAppVersionChanged {} => {}", OldVersion(), CurrentVersion());
        Platform::BroadcastMessage("OnAppVersionChanged", {OldVersion(), CurrentVersion()});
    }
    // Must follow the comparison, which is what loads the old version into its cache.
    // IsVersionChanged() therefore stays true for the rest of the run after an update.
    Store::Main().SetString("CurrentVersion", CurrentVersion());
}

void Profile::SetPrefix(std::string value)
{
    prefix = std::move(value);
    // Raised after the assignment, so listeners that read Prefix() see the new value.
    OnSetPrefix();
}

std::string Profile::InstallPrefix()
{
    // Follows the prefix while the installed version is still running; after an update the stored
    // one is frozen, and the current prefix only fills in when none was stored.
    if (CurrentVersion() == InstallVersion()) Store::Main().SetString("InstallPrefix", prefix);
    return Store::Main().GetString("InstallPrefix", prefix);
}

DateTime Profile::InstallTime()
{
    // The least date stands for "not loaded yet".
    if (installTime != DateTime::MinValue()) return installTime;
    const std::string text =
        boost::ireplace_all_copy(boost::replace_all_copy(Store::Main().GetString("InstallTime"), "+", " "), "%3a", ":");
    // The stored "2024-05-03+10%3a20%3a30+GMT" has become "2024-05-03 10:20:30 GMT" here, which
    // fits the pattern and is then turned from universal into local time. The colon code is
    // matched in either case.
    if (const auto stored = DateTime::ParseExact(text, installTimePattern)) return installTime = stored->ToLocalTime();
    if (!text.empty()) Q7NLogger::LogWarning("Profile.InstallTime parse Error : " + text);
    // A missing or unreadable time is replaced by the present one and stored, so the next start
    // can read it.
    SetInstallTime(DateTime::Now());
    return installTime;
}

void Profile::SetInstallTime(DateTime value)
{
    // Has to be set before InstallTimeStr(), which reads it back through InstallTime(). With the
    // field unset and nothing stored, the two would call each other without end.
    installTime = value;
    Q7NLogger::Log("Profile.InstallTime is set to {}", value.ToString());
    Store::Main().SetString("InstallTime", InstallTimeStr());
}

std::string Profile::InstallTimeStr() { return InstallTime().ToUniversalTime().ToString("yyyy-MM-dd'+'HH'%3a'mm'%3a'ss'+GMT'"); }

// Counts from midnight, universal time, of the install day, so the number changes at midnight and
// not at the hour of installation: installed at 23:00, it is 1 at 01:00 the next day, 25 hours
// after that midnight.
int16_t Profile::DaysAfterInstall() { return int16_t((DateTime::UtcNow() - InstallTime().ToUniversalTime().Date()).Days()); }

void Profile::SetUserLv(int lv)
{
    if (lv <= 0)
    {
        Q7NLogger::LogWarning(fmt::format("Profile.SetUserLv out of range set to default : {}", lv));
        // The default is 4 << 8, or 1024: no flags, and an ad frequency of 4 / 4 = 1.
        lv = DEFAULT_USER_LV;
    }
    // The flags below are read from this field, so it is set first. The event comes last, when
    // level, store and log switches already agree.
    userLv = lv;
    Store::Main().SetInt(userLvKey, lv);
    Q7NPlatform::Diagnostics::Debugger::SetEnableLocalLog(IsLogLocal());
    Q7NLogger::SetEnableLocalLog(IsLogLocal());
    Q7NLogger::Log("Profile.SetUserLv: {}  {}", lv, ToString());
    OnCompleteSetUserLv();
}

std::string Profile::ToString()
{
    return Format("SU({0}) LL({1}) LR({2}) EC({3}) AT({4}) DA({5}) EI({6}) IW({7}) FQ({8})", IsSuperUser(), IsLogLocal(), IsLogRemote(),
                  IsEnableCheat(), IsAdTest(), IsDummyAD(), IsEchoInput(), IsIapWhale(), AdFrequency());
}

std::string Profile::UserCountry() { return Store::Main().GetString(countryKey, DEFAULT_COUNTRY); }

void Profile::SetUserCountry(std::string userCountry)
{
    if (userCountry.empty())
    {
        Q7NLogger::Log("Profile.SetUserCountry: country is null or empty");
        // An empty name is never stored, so UserCountry() does not return one written here.
        userCountry = DEFAULT_COUNTRY;
    }
    Store::Main().SetString(countryKey, userCountry);
    Q7NLogger::Log("Profile.SetUserCountry: {}", userCountry);
}

Task<> Profile::GetUserCountry()
{
    if (Phone::Get().InternetReachability() == NetworkReachability::NotReachable) co_return;
    // This test must stand before the guard below; a second call that got as far as the guard
    // would lower the flag on leaving while the first lookup still ran.
    if (isCountryDataDownloading) co_return Q7NLogger::Log("Core :: Profile :: GetUserCountry :: a lookup is already running");
    const Q7NPlatform::Core::DisposeGuard downloading([] { isCountryDataDownloading = true; }, [] { isCountryDataDownloading = false; });
    const std::string url = Q7NModule::ConfigurationSystem::Configuration::Get<std::string>("Profile_CountryUrl", "");
    const std::string reply = (co_await VorteqRequest::GetAsyncWithoutEncrypt(url)).value_or("");
    // A failed request and an empty reply are treated alike: the stored country stays.
    if (reply.empty()) co_return;
    if (const std::optional<std::string> country = CountryOf(reply))
    {
        Q7NLogger::Log("Core :: Profile :: GetUserCountry :: User Country: {}", *country);
        SetUserCountry(*country);
    }
}

void Profile::UpdateSessionStartTime() { sessionStartTime = float(Frame.Time); }
void Profile::UpdateExtraDailySessionTime() { extraDailySessionTime = float(Frame.Time); }
float Profile::ElapseTime() { return float(Frame.Time) - sessionStartTime; }

float Profile::DailySessionTime()
{
    Store& store = Store::Main();
    float value = ElapseTime();
    // On the same day, adds the time since the last call: 100 stored and 30 more seconds give 130.
    // On a new day, or with no total stored, the running session's time is the total. TurnToToday
    // must be evaluated even so, as it also records the date.
    if (TurnToToday("DailySessionDate") && store.HasKey("DailySessionTime"))
        value = store.GetFloat("DailySessionTime") + (float(Frame.Time) - extraDailySessionTime);
    UpdateExtraDailySessionTime(); // on a new day too, or its first session would count twice
    store.SetFloat("DailySessionTime", value);
    return value;
}

int Profile::DailySessionCount()
{
    // The reset happens on the day's first read. A count set on a new day before that read is
    // lost, so read first, then store the raised number.
    if (!TurnToToday("DailySessionCountDate")) SetDailySessionCount(0);
    return Store::Main().GetInt("DailySessionCount");
}

void Profile::SetDailySessionCount(int value) { Store::Main().SetInt("DailySessionCount", value); }
// The stored part does not contain the running session. With 500 stored and 40 elapsed this gives
// 540; once 540 is stored, the session clock must restart, or the next read adds the 40 again.
float Profile::AccumSessionTime() { return Store::Main().GetFloat("AccumSessionTime") + ElapseTime(); }
void Profile::SetAccumSessionTime(float value) { Store::Main().SetFloat("AccumSessionTime", value); }
int Profile::AccumSessionCount() { return Store::Main().GetInt("AccumSessionCount"); }
void Profile::SetAccumSessionCount(int value) { Store::Main().SetInt("AccumSessionCount", value); }

bool Profile::IsServerReportDate()
{
    // The key holds the local time from which a report is due. With no time, or one that cannot be
    // read, a report is due now; nothing is written here, so the answer stays the same until the
    // key is set.
    if (!Store::Main().HasKey("UserStaticsReportTime")) return true;
    const std::string text = Store::Main().GetString("UserStaticsReportTime");
    if (const auto due = DateTime::Parse(text)) return DateTime::Now() > *due;
    Q7NLogger::LogWarning("Profile.IsServerReportDate DateTime Parse error" + text + ", error message : it is no date");
    return true;
}

void Profile::UpdateFPSHistory(float fps)
{
    constexpr size_t most = 120;
    fpsHistory.push_back(fps);
    // PlatformContext adds a sample about every two seconds, so 120 of them cover some four
    // minutes.
    if (fpsHistory.size() > most) fpsHistory.pop_front();
}

float Profile::FPS()
{
    // Without samples the huge value avoids a division by zero and makes an unmeasured device look
    // fast, not slow.
    return fpsHistory.empty() ? 1e9f : float(std::accumulate(fpsHistory.begin(), fpsHistory.end(), 0.0) / double(fpsHistory.size()));
}

float Profile::UsedMemory() { return NativeInterface::GetUsedMemoryByMegabytes(); }

// These texts are not cached: each read goes to the store, so a value set here is seen by the next
// read.
std::string Profile::Campaign() { return Store::Main().GetString("Campaign"); }
void Profile::SetCampaign(std::string_view value) { Store::Main().SetString("Campaign", value); }
std::string Profile::AFSiteID() { return Store::Main().GetString("AFSiteID"); }
void Profile::SetAFSiteID(std::string_view value) { Store::Main().SetString("AFSiteID", value); }
std::string Profile::MediaSource() { return Store::Main().GetString("MediaSource"); }
void Profile::SetMediaSource(std::string_view value) { Store::Main().SetString("MediaSource", value); }
std::string Profile::AFKeywords() { return Store::Main().GetString("AFKeywords"); }
void Profile::SetAFKeywords(std::string_view value) { Store::Main().SetString("AFKeywords", value); }
std::string Profile::LastStageName() { return Store::Main().GetString("KMATT.LastStage", "initial"); }
void Profile::SetLastStageName(std::string_view value) { Store::Main().SetString("KMATT.LastStage", value); }

}
