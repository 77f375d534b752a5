/*
 * Loads the app's configuration on demand and runs the platform module that keeps the install and
 * last-played dates and reacts to pause and quit. The context is added as a module before the
 * first scene; Initialize then reads the dates, logs a banner, ties the input echo to the user
 * level, starts the frame rate sampler and subscribes to application events. The configuration is
 * reached through static methods and needs no instance. Pausing and quitting write the last-played
 * date to the store, where the next start finds it.
 */
#include "platform/core/PlatformContext.h"

#include "engine/core/Calendar.h"
#include "engine/core/Program.h"
#include "engine/device/Phone.h"
#include "engine/drawing/Camera.h"
#include "engine/input/Input.h"
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "engine/store/Store.h"
#include "foundation/logging/Q7NLogger.h"
#include "foundation/utility/Define.h"
#include "platform/core/json/JsonValidator.h"
#include "platform/core/native/NativeInterface.h"
#include "platform/core/Platform.h"
#include "platform/core/PlayerPrefsUtil.h"
#include "platform/core/Profile.h"

namespace Vorteq
{

using namespace Engine;
using Q7NModule::Utility::Define;
using Q7NPlatform::Base::ApplicationEventHelper;
using Q7NPlatform::Core::PlayerPrefsUtil;
using Q7NPlatform::Diagnostics::Q7NLogger;

namespace
{

using Table = Q7NPlatform::Core::ConfigurationTable;

// The last-played key doubles as the mark of a first run, so changing its text would make existing
// installations look new.
constexpr const char *lastPlayedKey = "lastPlayed", *installedKey = "installed", *migratedKey = "PC_DATETIME_COMPLETED_MIGRATION";

// Gives nothing both for text that the validator refuses and for JSON that cannot be read into a
// table; ConfigurationTable() turns either into an exception.
std::optional<Table> DeserializeConfigurationTable(const std::string& rawText)
{
    if (!Q7NPlatform::Json::JsonValidator::Validate(rawText)) return std::nullopt;
    return Guard([&]
    {
        Table table;
        FromJson(table, ParseJson(rawText));
        if (table.appsflyer_sdk_token.empty()) table.appsflyer_sdk_token = table.appsflyer_appid;
        return std::optional(table);
    });
}

// A file that cannot be read gives an empty table, which counts as loaded, while damaged text
// gives nothing. Callers depend on that difference: the first lets the app run on defaults, the
// second makes ConfigurationTable() throw.
std::optional<Table> LoadConfigurationTable()
{
    try
    {
        if (Define::IS_EDITOR) return DeserializeConfigurationTable(ReadFile(Folders::Assets() / "q7nplatform.configuration.json"));
        return DeserializeConfigurationTable(Resources::Load<TextAsset>("q7nplatform.configuration")->text);
    }
    catch (const std::exception& failure)
    {
        Log::Info(fmt::format("PlatformContext.ConfigurationTable::exception: {}", failure.what()));
        return Table();
    }
}

/// Old versions wrote their dates as the device's culture would.
void MigrationDateTime(const std::string& key)
{
    Q7NLogger::Log("MigrationDateTime::{}", key);
    Store& store = Store::Main();
    if (!store.HasKey(key)) return Q7NLogger::Log("MigrationDateTime::{} not found", key);
    if (const auto value = DateTime::Parse(store.GetString(key))) return PlayerPrefsUtil::SetDateTime(key, *value);
    Q7NLogger::Log("MigrationDateTime::{} migration parse fail", key);
    // A text that cannot be read is removed, so that ReadDates finds the key missing and falls
    // back to the present time, not to the least date.
    store.DeleteKey(key);
}

Task<> EchoInputAsync()
{
    // Indexed by the number of the touch phase, so the order here must follow that enumeration.
    constexpr const char* phases[] = {"Began", "Moved", "Stationary", "Ended", "Canceled"};
    while (true)
    {
        if (!Input::Touches().empty())
        {
            const Touch& touch = Input::Touches().front();
            Q7NLogger::Log("EI] {} ({},{})", phases[int(touch.phase)], touch.position.x, touch.position.y);
        }
        co_await Frame.Next();
    }
}

/// Once the user level says so, which the profile reads after this module has started.
void EchoInputIfAsked()
{
    static bool isEchoing = false;
    // The flag is tested first, so the latch closes only once echoing is really wanted. The loop
    // has no end: clearing the flag later does not stop it, and the latch keeps a second loop from
    // starting.
    if (!Profile::IsEchoInput() || std::exchange(isEchoing, true)) return;
    Q7NLogger::Log("IsEchoInput");
    EchoInputAsync().Start();
}

Task<> RecordFpsAsync()
{
    constexpr double frequencySec = 2;
    while (true)
    {
        const long lastFrameCount = Frame.Count;
        const double lastTime = Monotonic::Seconds();
        co_await Frame.Delay(frequencySec);
        // Divides by the time that really passed, since the delay ends on a frame and may overrun:
        // 126 frames in 2.1 seconds give 60.
        Profile::UpdateFPSHistory(std::nearbyint(float(Frame.Count - lastFrameCount) / float(Monotonic::Seconds() - lastTime)));
    }
}

const AtStart addsTheContext(StartStage::BeforeFirstScene, [] { Module::AddModuleContext(*New<PlatformContext>()); }, Module::Context);

}

const Table& PlatformContext::ConfigurationTable()
{
    static std::optional<Table> table;
    // In the editor each call loads again, so edits to the file show at once, but the contents
    // behind a reference returned earlier are replaced too. Elsewhere a loaded table stays for the
    // whole run, and a damaged one is tried again on the next call.
    if (!table || Define::IS_EDITOR) table = LoadConfigurationTable();
    if (!table) throw NullReference("the app's configuration is damaged");
    return *table;
}

std::string PlatformContext::AppID()
{
    const std::string& bundle = ConfigurationTable().bundle;
    // "com.sample.puzzle" gives "puzzle". Without a dot, rfind returns npos, and adding 1 wraps to
    // 0, so the whole identifier comes back.
    return bundle.substr(bundle.rfind('.') + 1);
}

std::string PlatformContext::appDisplayName() const { return Phone::Get().ProductName(); }

void PlatformContext::Initialize()
{
    Q7NLogger::Log("q7nplatform.core :: PlatformContext Awake Start");
    instance = this;
    ReadDates();
    Q7NLogger::Log("Initialize Debugger");
    Q7NLogger::Log("Q7NLogger.EnableLocalLog:{}", FormatValue(Q7NLogger::EnableLocalLog()).ToString());
    Q7NLogger::Log(Banner());
    // SetUserLv raises this event each time it runs, so the handler has to bear repeated calls.
    Profile::OnCompleteSetUserLv.Add(EchoInputIfAsked);
    RecordFpsAsync().Start();
    ApplicationEventHelper::AddListener(*this);
    ApplicationEventHelper::AddGuiListener(*this);
    Q7NLogger::Log("q7nplatform.core :: PlatformContext Awake End");
}

void PlatformContext::ReadDates()
{
    // Must be read before anything writes the key. Only a pause or a quit writes it, so a first
    // run that ended without either is followed by another first run.
    isFirstRun = !Store::Main().HasKey(lastPlayedKey);
    // The migration has to come before the reads below, which accept the fixed pattern alone. The
    // mark then keeps later starts from repeating it.
    if (!isFirstRun && !PlayerPrefsUtil::GetBool(migratedKey, false))
    {
        MigrationDateTime(lastPlayedKey);
        MigrationDateTime(installedKey);
        PlayerPrefsUtil::SetBool(migratedKey, true);
    }
    lastPlayed = PlayerPrefsUtil::GetDateTime(lastPlayedKey, DateTime::UtcNow());
    // The install date is written once, when its key is missing, and is otherwise left alone.
    if (Store::Main().HasKey(installedKey)) installed = PlayerPrefsUtil::GetDateTime(installedKey);
    else
    {
        installed = DateTime::UtcNow();
        PlayerPrefsUtil::SetDateTime(installedKey, installed);
    }
}

std::string PlatformContext::Banner() const
{
    const std::string rule(60, '='), vid = Q7NLogger::EnableLocalLog() ? "\n\tVID: " + Profile::VID() : "";
    return fmt::format("{}\n    {} ({}) Version: {}[r{}/{}]{}\n\tScreen - Width: {}, Height: {}\n{}", rule, AppID(),
                       NativeInterface::GetBundleIdentifier(), NativeInterface::GetBundleVersion(), revision, sharedRevision, vid,
                       int(Screen::Size().x), int(Screen::Size().y), rule);
}

void PlatformContext::OnApplicationPause(bool pause)
{
    Q7NLogger::Log("OnApplicationPause: {} recoverPoint: {}", FormatValue(pause).ToString(), recoverPoint.value_or(""));
    // Only the store gets the new date; the lastPlayed field keeps what was read at start.
    if (pause) return PlayerPrefsUtil::SetDateTime(lastPlayedKey, DateTime::UtcNow());
    if (!recoverPoint) Platform::InvokeOnEnterFromApplicationPause();
    // A recover point covers a single return: it suppresses the notice above once and is then
    // dropped, so the next return counts as the player's own. The session clock restarts in both
    // cases.
    recoverPoint.reset();
    Profile::UpdateSessionStartTime();
}

void PlatformContext::OnApplicationQuit()
{
    Q7NLogger::Log("OnApplicationQuit : recoverPoint:{}", recoverPoint.value_or(""));
    PlayerPrefsUtil::SetDateTime(lastPlayedKey, DateTime::UtcNow());
}

}
