#pragma once

#include "engine/core/Event.h"
#include "engine/core/OrderedList.h"
#include "foundation/records/IRecorder.h"
#include "game/app/CustomPageController.h"

/// Starts the game's services and features, and holds those that all share. A feature enters its step in its own .cpp:
///     static const ListEntry startsHearts(Director::WithPlatform, Director::Late::Hearts, [] { … });
/// A step that fails is logged, and the start goes on without it.
class Director
{
public:
    using ProgressByKey = std::function<void(const std::string& key, float value)>;

    /// What needs neither the platform nor the network. These steps may take frames, and frames pass between the heavy ones.
    struct Early
    {
        enum : int {
            DataSet = 10,
            Screen,
            AdSettings,
            Controllers,
            Localization = 20,
            AssetBundles = 30,
            MasterBundle = 40,
            LevelTables = 50,
            GameSave = 60,
            Tutorials = 70,
            CharacterBoosters = 80,
            QuitCheck = 90,
            BadWords,
            Modules = 100,
            Caches,
            Atlases
        };
    };
    static inline OrderedList<Task<>()> BeforePlatform;

    /// The small ones among them, which share the frame of Early::Modules.
    enum class Module { ServerTime, TimeUnits, Settings, LowMemory, Quality, Match3D };
    static inline OrderedList<void(), Module> Modules;

    /// In the frame after the platform has started.
    enum class Late {
        GiftRewards,
        Hearts,
        SocialSdk,
        Ads,
        Modules, // those from here on are timed as one
        Interstitials,
        Analytics,
        StoreData,
        ZurIvore,
        DailySpin,
        SeasonPass,
        Ticks,
        Badges,
        DailyEvent,
        Bundles,
        MiniGame,
        MarshmallowCup,
        LeaderboardMigration,
        RewardAnimations,
        Match3DEvent,
        Survey,
        LogUpload,
        FirstRunLogs
    };
    static inline OrderedList<void(), Late> WithPlatform;

    /// Each time that the user level is set from then on.
    enum class DebugMode { Clock, EasterEggs, MultiTouch };
    static inline OrderedList<void(), DebugMode> UserLevelChanged;

    // Each runs once. The second waits for the first, whichever is begun first.
    static Task<> InitializeBeforePlatform();
    static Task<> InitializeWithPlatform(ProgressByKey addProgressByKey = {});
    static Task<> WarmUpPoolAsync(ProgressByKey addProgressByKey = {});

    static inline bool IsDirectorPreInitialized = false, IsDirectorInitialized = false;
    static inline bool IsSplashLoadingEnd = false, IsVQPoolWarmUpCompleted = false;

    // ---- what all share

    static Q7NModule::Recorder::IRecorder& CommonRecorder();
    static const Ref<::CustomPageController>& CustomPageController();

    static bool IsNetworkOK(); // there is a network; whether a server answers is another matter
    static inline Event<bool> OnNetworkStatusChanged; // looked at once a second

    /// Whether ads are known to crash this device. The last answer is kept.
    static bool CheckCrashDeviceModel();
    static inline std::optional<bool> IsCrashDeviceModel;

private:
    static void DoEverySecond();

    static inline bool hasBegunEarly = false, hasBegunLate = false, networkStatus = false;
};
