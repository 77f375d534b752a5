#pragma once

#include "engine/core/DateTime.h"
#include "engine/core/Event.h"
#include "platform/core/tasks/AsyncUtility.h"

namespace Vorteq
{

/// What analytics, ads and the developers' tools know of the device and its player. It holds no progress of the game.
class Profile
{
public:
    /// A step of the platform's start. The country is looked up in the background.
    static Engine::Task<> Init(Progress progress = {});

    // ---- identifiers and versions

    static std::string VID(); // of the device; empty when it has none
    static std::string UUID(); // of this installation
    static std::string InstallVersion();
    static void SetInstallVersion(const std::string& value);
    static std::string CurrentVersion();
    static std::string OldVersion(); // of the start before this one
    static bool IsVersionChanged() { return OldVersion() != CurrentVersion(); }
    static void CheckCurrentVersion(); // after an update, components hear OnAppVersionChanged(old, current)

    /// The tag of the data set.
    static std::string Prefix() { return prefix; }
    static std::string GetPrefix() { return prefix; }
    static void SetPrefix(std::string value);
    static std::string InstallPrefix(); // the last one of the version that was installed first
    static inline Engine::Event<> OnSetPrefix;

    static Engine::DateTime InstallTime(); // local
    static void SetInstallTime(Engine::DateTime value);
    static std::string InstallTimeStr(); // "2024-05-03+10%3a20%3a30+GMT"
    static int16_t DaysAfterInstall();

    // ---- the user level: flags, and how often ads come

    static constexpr int SUPERUSER = 1 << 30, LOG_LOCAL = 1 << 29, LOG_REMOTE = 1 << 28, ENABLE_CHEAT = 1 << 27, AD_TEST = 1 << 26,
                         DUMMY_IAP = 1 << 25, DUMMY_AD = 1 << 24, ECHO_INPUT = 1 << 23, BIG_MOUTH = 1 << 22, IAP_WHALE = 1 << 14,
                         AD_FREQ = 0xF00;
    static constexpr int F_QUARTER = 1, F_HALF = 2, F_ONE = 4, F_TWO = 8, F_THREE = 12;
    static constexpr int DEFAULT_USER_LV = F_ONE << 8;

    static int UserLv() { return userLv; }
    static void SetUserLv(int lv);
    static inline Engine::Event<> OnCompleteSetUserLv;

    static bool IsSuperUser() { return userLv & SUPERUSER; }
    static bool IsLogLocal() { return userLv & LOG_LOCAL; }
    static bool IsLogRemote() { return userLv & LOG_REMOTE; }
    static bool IsEnableCheat() { return userLv & ENABLE_CHEAT; }
    static bool IsAdTest() { return userLv & AD_TEST; }
    static bool IsDummyIAP() { return IsEnableCheat() && userLv & DUMMY_IAP; } // buys without a store, so only a tester
    static bool IsDummyAD() { return userLv & DUMMY_AD; }
    static bool IsEchoInput() { return userLv & ECHO_INPUT; }
    static bool IsBigMouth() { return userLv & BIG_MOUTH; } // gets no ads
    static bool IsIapWhale() { return userLv & IAP_WHALE; }
    static float AdFrequency() { return GetFloat4Bit((userLv & AD_FREQ) >> 8); }
    static float GetFloat4Bit(int iv) { return float(iv) / 4; }
    static std::string ToString();

    // ---- country

    static constexpr const char* DEFAULT_COUNTRY = "ZZ";
    static std::string UserCountry();
    static void SetUserCountry(std::string userCountry);
    static Engine::Task<> GetUserCountry(); // asks the server; without a good answer the stored one stays, and it may be asked again
    static bool IsCountryDataDownloading() { return isCountryDataDownloading; }

    // ---- sessions, in seconds of game time; days are those of universal time

    static void UpdateSessionStartTime();
    static void UpdateExtraDailySessionTime();
    static float ElapseTime();
    static float DailySessionTime(); // also stores it
    static int DailySessionCount();
    static void SetDailySessionCount(int value);
    static float AccumSessionTime(); // with the running session
    static void SetAccumSessionTime(float value);
    static int AccumSessionCount();
    static void SetAccumSessionCount(int value);
    static bool IsServerReportDate();

    // ---- frame rate and memory

    static void UpdateFPSHistory(float fps);
    static float FPS(); // the mean of the last 120 samples; a billion without any
    static float UsedMemory(); // megabytes

    // ---- where the player came from, and where he is

    static std::string Campaign();
    static void SetCampaign(std::string_view value);
    static std::string AFSiteID();
    static void SetAFSiteID(std::string_view value);
    static std::string MediaSource();
    static void SetMediaSource(std::string_view value);
    static std::string AFKeywords();
    static void SetAFKeywords(std::string_view value);
    static std::string LastStageName();
    static void SetLastStageName(std::string_view value);

private:
    static inline int userLv = DEFAULT_USER_LV;
    static inline float sessionStartTime = 0, extraDailySessionTime = 0;
    static inline bool isCountryDataDownloading = false;
    static inline std::string prefix;
    static inline std::optional<std::string> uuid, vid, installVersion, oldVersion;
    static inline Engine::DateTime installTime;
    static inline std::deque<float> fpsHistory;
};

}
