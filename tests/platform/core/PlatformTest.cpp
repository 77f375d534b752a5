/*
 * Checks the start of the platform and the state it keeps: consent, install data, user level,
 * sessions, country and publisher. Cases that need saved values write them to the Store before
 * StartPlatform or the call under test, then read back the Store, the Profile or the log. Time is
 * moved by hand, with Calendar::Pass for the date and Program::Steps for the frames, so exact
 * times can be expected. Event order is checked by letting handlers append words to one string.
 */
#include "engine/resources/Resources.h"
#include "engine/store/Folders.h"
#include "foundation/logging/Q7NLogger.h"
#include "platform/core/ApplicationUtil.h"
#include "platform/core/DebuggerInitializer.h"
#include "platform/core/PublisherTransfer.h"
#include "sandbox/backend/Servers.h"
#include "tests/Await.h"
#include "tests/platform/core/PhoneTest.h"

using namespace Engine;
using namespace Vorteq;
using namespace Q7NPlatform::Core;
using testing::ElementsAre, testing::HasSubstr;

class PlatformCore : public PhoneTest
{
protected:
    Store& store = Store::Main();
};

namespace
{

// Serves both as a module context and as a pause listener, and both paths end in Initialize. The
// name is noted before "broken" throws, so a failing service still shows its place in the order.
struct NotedService final : Object, IModuleContext, Q7NPlatform::Base::IApplicationEventListener
{
    NotedService(std::string& notes, std::string name, int order = 0) : notes(notes), name(std::move(name)), order(order) {}
    void Initialize() override
    {
        notes += name + " ";
        if (name == "broken") throw std::runtime_error("a broken service");
    }
    int callbackOrder() const override { return order; }
    void OnApplicationPause(bool) override { Initialize(); }

    // The string belongs to the test and must outlive the service.
    std::string& notes;
    std::string name;
    int order;
};

// Nothing in the test subscribes this component; the start has to reach its described method
// through the scene.
class UpdateListener : public Component
{
    DESCRIBE(UpdateListener, Component, OnAppVersionChanged)

public:
    void OnAppVersionChanged(std::string from, std::string to) { heard += from + ">" + to; }
    std::string heard;
};
REGISTER(UpdateListener)

}

TEST_F(PlatformCore, TheStartRunsItsStepsInOrderWhateverFails)
{
    const ExpectedFailure expected("a broken service");
    Sandbox::Settings::Set("country", "DE");
    std::string notes;
    // The throwing handler is added first, so "Noted" hears the consents only if a failure doesn't
    // end the announcement.
    Platform::OnChangeConsentAgree.Add("Broken", [](CONSENT, bool) { throw std::runtime_error("a broken service"); });
    Platform::OnChangeConsentAgree.Add("Noted", [&](CONSENT type, bool) { notes += NameOf(type) + " "; });
    Platform::InitBAAS.Add([&] { notes += "baas "; });
    for (const char* name : {"broken", "ads"}) Module::AddModuleContext(*New<NotedService>(notes, name));
    Profile::OnCompleteSetUserLv.Add([&] { notes += "profile "; });
    // "Slow" holds the start for a while. "Last" may run only after it, and while the platform
    // doesn't yet count as initialized.
    Platform::OnCompleteInitialize.Add("Slow", [](Progress) -> Task<> { co_await Frame.Delay(1); });
    Platform::OnCompleteInitialize.Add("Last", [&](Progress progress)
    {
        notes += Frame.Time >= 1 && !Platform::IsInitialized() ? "last" : "too early";
        progress.Report(1);
        return Task<>::Done();
    });

    std::vector<float> reports;
    StartPlatform([&](float value) { reports.push_back(value); });
    EXPECT_EQ(notes, "TOS_Agreed Targeting_Ads_Agreed baas broken ads profile last");
    // Progress begins at 1/6, passes 0.5 and ends at 1.
    EXPECT_FLOAT_EQ(reports.front(), 1 / 6.f);
    EXPECT_THAT(reports, testing::Contains(testing::FloatEq(0.5f)));
    EXPECT_FLOAT_EQ(reports.back(), 1);
    EXPECT_THAT(said, HasSubstr("marzipanmeadow (org.example.marzipanmeadow) Version: " + Profile::CurrentVersion() + "[r/]"));
    EXPECT_TRUE(ApplicationUtil::IsRuntimeGoogleStore());
    // The versions are compared as text, character by character.
    EXPECT_GT(Profile::CurrentVersion(), "25.0124.00");
}

TEST_F(PlatformCore, ListenersHearByOrderAndOnceEach)
{
    using Q7NPlatform::Base::ApplicationEventHelper;
    const ExpectedFailure expected("a broken service");
    ApplicationEventHelper::Initialize();
    std::string notes;
    const auto late = New<NotedService>(notes, "late", 32);
    ApplicationEventHelper::AddListener(*late);
    // Adding the same listener twice must not make it hear twice.
    ApplicationEventHelper::AddListener(*late);
    ApplicationEventHelper::AddListener(*New<NotedService>(notes, "broken"));
    Scenes::Pause(true);
    ApplicationEventHelper::RemoveListener(*late);
    Scenes::Pause(false);
    // The first pause gives "broken late": order 0 goes before 32 although it was added last, and
    // its exception doesn't stop the next. After the removal the resume gives only "broken".
    EXPECT_EQ(notes, "broken late broken ");
}

TEST_F(PlatformCore, AReturnIsAnnouncedUnlessTheAppLeftByItself)
{
    StartPlatform();
    EXPECT_TRUE(PlatformContext::Instance()->isFirstRun);
    EXPECT_EQ(store.GetString("installed"), "2026-03-04 12:00:00");
    // A fresh installation has no old dates to convert, so the migration mark is not set.
    EXPECT_FALSE(store.HasKey("PC_DATETIME_COMPLETED_MIGRATION"));

    int returns = 0;
    Platform::OnEnterFromApplicationPause.Add([&] { ++returns; });
    // A recover point says that the app itself sent the player away. It excuses one return only:
    // the first round below announces nothing, the second raises the count to 1.
    Platform::SetRecoverPoint("webpage");
    Calendar::Pass(TimeSpan(1, 0, 0));
    for (const int announced : {0, 1})
    {
        Scenes::Pause(true);
        Scenes::Pause(false);
        EXPECT_EQ(returns, announced);
    }
    // The start was at 12:00:00 and one hour has passed.
    EXPECT_EQ(store.GetString("lastPlayed"), "2026-03-04 13:00:00");
}

TEST_F(PlatformCore, AnOldInstallationIsBroughtUpToDate)
{
    // Leftovers of an older version: a date that can't be read, one with slashes, an encoded
    // install time and an old key for the terms. They must be in the Store before the start, which
    // converts them.
    store.SetString("lastPlayed", "the other day");
    store.SetString("installed", "05/03/2024 10:20:30");
    store.SetString("InstallTime", "2024-05-03+10%3a20%3a30+GMT");
    store.SetString("InstallVersion", "1.1.0");
    store.SetString("InstallPrefix", ".a");
    store.SetString("CurrentVersion", "1.2.0");
    store.SetInt("VQ_TermsAgree", 1);
    Sandbox::Settings::Set("app-version", "1.3.0");
    Calendar::SetZone(TimeSpan(9, 0, 0));
    // The listener sits on a child node, so the version change has to travel below the root.
    const auto& listener = Node::Create("Child", Node::Create("Root"))->Add<UpdateListener>();
    StartPlatform();

    // The unreadable date is removed rather than replaced, while 05/03/2024 is read with the month
    // first and becomes 2024-05-03.
    EXPECT_FALSE(store.HasKey("lastPlayed"));
    EXPECT_EQ(store.GetString("installed"), "2024-05-03 10:20:30");
    EXPECT_EQ(store.GetInt("PC_DATETIME_COMPLETED_MIGRATION"), 1);
    EXPECT_EQ(listener.heard, "1.2.0>1.3.0");
    EXPECT_EQ(store.GetString("CurrentVersion"), "1.3.0");
    EXPECT_TRUE(Profile::IsVersionChanged());
    // A prefix recorded at installation is kept, so ".b" does not replace ".a".
    Profile::SetPrefix(".b");
    EXPECT_EQ(Profile::InstallPrefix(), ".a");
    // The stored text says 10:20:30 GMT. With the zone set to nine hours ahead this reads as
    // 19:20:30, while the text itself stays as it was.
    EXPECT_EQ(Profile::InstallTime(), DateTime(2024, 5, 3, 19, 20, 30));
    EXPECT_EQ(Profile::InstallTimeStr(), "2024-05-03+10%3a20%3a30+GMT");
    EXPECT_TRUE(Platform::IsTOSAgreed());
    EXPECT_EQ(store.GetInt("GDPR_Agreed"), 1);
}

TEST_F(PlatformCore, ConsentKeepsTheTimeOfTheFirstAgreement)
{
    EXPECT_FALSE(Platform::IsShownTargetingAdsAgreed());
    Platform::SetTargetingAdsAgreed(true);
    Calendar::Pass(TimeSpan(0, 1, 0));
    // Agreeing again a minute later must not move the recorded time from 12:00:00.
    Platform::SetTargetingAdsAgreed(true);
    EXPECT_EQ(Platform::GetTargetingAdsAgreedTime(), "03/04/2026 12:00:00");
    // Withdrawing clears the time, but the question still counts as shown.
    Platform::SetTargetingAdsAgreed(false);
    EXPECT_EQ(Platform::GetTargetingAdsAgreedTime(), "");
    EXPECT_TRUE(Platform::IsShownTargetingAdsAgreed());

    for (const char* code : {"GB", "BR"}) EXPECT_TRUE(Platform::IsNeedTargetingAdsAgree(code)) << code;
    // The lower-case "de" and the empty code are not taken for countries that need the question.
    for (const char* code : {"NO", "CH", "US", "de", ""}) EXPECT_FALSE(Platform::IsNeedTargetingAdsAgree(code)) << code;
}

TEST_F(PlatformCore, LogsAreHeldBackInTheConsentRegionUntilTheTermsAreAgreed)
{
    using Q7NPlatform::Diagnostics::Q7NLogger;
    Sandbox::Settings::Set("country", "FR");
    Q7NLogger::SetDebuggerInitializer(std::make_unique<DebuggerInitializer>());
    std::vector<std::string> collected;
    const int listener = Q7NLogger::OnSendAllowedLog.Add([&](LogLevel, std::string_view line) { collected.emplace_back(line); });
    Q7NLogger::LogWarning("before");
    // A line from another thread is held back too. The join makes sure it was logged before the
    // terms are agreed.
    std::thread([] { Q7NLogger::LogWarning("elsewhere"); }).join();
    Platform::SetTOSAgreed(true);
    Q7NLogger::LogWarning("after");
    // Exactly one line: those held back are dropped, not delivered later.
    EXPECT_THAT(collected, ElementsAre(HasSubstr("after")));
    // The listener refers to a local vector and the logger is shared, so both settings are undone
    // before the test ends.
    Q7NLogger::OnSendAllowedLog.Remove(listener);
    Q7NLogger::SetDebuggerInitializer(nullptr);
}

TEST_F(PlatformCore, ConsentDoesNotPassToAnotherPublisher)
{
    // A blank record counts as no earlier publisher and keeps the consent. The comparison minds
    // upper and lower case, so "Marzipan" is a different publisher and the consent is lost.
    for (const auto& [recorded, stays] : {std::pair("  ", true), {"marzipan", true}, {"Marzipan", false}, {"haskor", false}})
    {
        store.SetString(PublisherTransfer::BEFORE_PUBLISHER_KEY, recorded);
        // Set anew in each round, because a round with another publisher clears it.
        store.SetInt("GDPR_Agreed", 1);
        PublisherTransfer::Init();
        EXPECT_EQ(Platform::IsTOSAgreed(), stays) << recorded;
        EXPECT_EQ(store.GetString(PublisherTransfer::BEFORE_PUBLISHER_KEY), "marzipan");
    }
}

TEST_F(PlatformCore, AConfigurationWithoutAPublisherTakesNoConsentAway)
{
    WriteFile(Ground::Folder() / "damaged/q7nplatform.configuration.json", "{}");
    // The empty configuration is added above the usual one, so Init finds no publisher name. The
    // recorded one must not then be treated as different.
    Resources::Add(New<FolderSource>(Ground::Folder() / "damaged"), Resources::Priority::Downloaded);
    store.SetString(PublisherTransfer::BEFORE_PUBLISHER_KEY, "marzipan");
    Platform::SetTOSAgreed(true);
    const ExpectedFailure nameless("names no publisher");
    PublisherTransfer::Init();
    EXPECT_TRUE(Platform::IsTOSAgreed());
}

TEST_F(PlatformCore, TheUserLevelIsReadBitByBit)
{
    // A negative level is not stored; 1024 takes its place, which shows as FQ(1) with every flag
    // off.
    Profile::SetUserLv(-5);
    EXPECT_EQ(store.GetInt("Profile.userLv"), 1024);
    EXPECT_EQ(Profile::ToString(), "SU(False) LL(False) LR(False) EC(False) AT(False) DA(False) EI(False) IW(False) FQ(1)");
    EXPECT_FALSE(Log::Enabled);
    // The three large numbers are single bits, and three flags turn True. The remaining 3840 shows
    // as FQ(3.75), which is 3840 / 1024.
    Profile::SetUserLv(536870912 + 134217728 + 16384 + 3840);
    EXPECT_EQ(Profile::ToString(), "SU(False) LL(True) LR(False) EC(True) AT(False) DA(False) EI(False) IW(True) FQ(3.75)");
    EXPECT_TRUE(Log::Enabled);
}

TEST_F(PlatformCore, TouchesAreEchoedOnceTheUserLevelAsksForIt)
{
    StartPlatform();
    const auto touch = [&]
    {
        Finger::Tap({300, 600});
        // Searches the whole log so far, so the check that expects no echo has to come first.
        return said.find("EI] Began (") != said.npos;
    };
    EXPECT_FALSE(touch());
    Profile::SetUserLv(Profile::LOG_LOCAL | Profile::ECHO_INPUT);
    EXPECT_TRUE(touch());
}

TEST_F(PlatformCore, SessionsAreCountedByTheUniversalDay)
{
    // Without any measurement the rate is this large value, not 0.
    EXPECT_EQ(Profile::FPS(), 1e9f);
    StartPlatform();
    EXPECT_EQ(Profile::DaysAfterInstall(), 0);
    EXPECT_EQ(Profile::DailySessionTime(), 0);
    Profile::SetDailySessionCount(Profile::DailySessionCount() + 1);
    Program::Steps(300);
    EXPECT_EQ(Profile::FPS(), 60);
    // Starting a new session keeps the 5 seconds already played: 300 frames and the next 60 at 60
    // per second make 6.
    Profile::UpdateSessionStartTime();
    Program::Steps(60);
    EXPECT_NEAR(Profile::DailySessionTime(), 6, 0.01);
    EXPECT_EQ(Profile::DailySessionCount(), 1);

    // Twelve hours from noon reach the next day. Only frames count as playing time, so the jump
    // itself adds nothing.
    Calendar::Pass(TimeSpan(12, 0, 0));
    EXPECT_EQ(Profile::DaysAfterInstall(), 1);
    Program::Steps(60);
    // The 5 seconds of the earlier session are gone. The running one counts whole: 60 frames
    // before the change of day and 60 after it make 2 seconds.
    EXPECT_NEAR(Profile::DailySessionTime(), 2, 0.01);
    Program::Steps(60);
    EXPECT_NEAR(Profile::DailySessionTime(), 3, 0.01) << "the day's first session counts once";
    EXPECT_EQ(Profile::DailySessionCount(), 0);
    for (int i = 1; i <= 125; ++i) Profile::UpdateFPSHistory(float(i));
    // The last 120 values count: 6 to 125 average (6 + 125) / 2 = 65.5, and the earlier ones have
    // dropped out.
    EXPECT_EQ(Profile::FPS(), 65.5f);
}

TEST_F(PlatformCore, TheCountryChangesOnlyByAGoodAnswer)
{
    using Sandbox::Reply, Sandbox::Servers, Sandbox::Trouble;
    Sandbox::Settings::Set("country", "KR");
    const Task<> lookup = Profile::GetUserCountry();
    // While a lookup is on its way, another call returns a finished task and sends nothing, hence
    // the single request below.
    EXPECT_TRUE(Profile::GetUserCountry().IsDone());
    EXPECT_EQ(Profile::UserCountry(), "ZZ");
    Await(lookup);
    EXPECT_EQ(Profile::UserCountry(), "KR");
    EXPECT_EQ(Servers::Requests("/country").size(), 1u);

    Sandbox::Settings::Set("country", "JP");
    // Four troubles and three unusable bodies make seven bad answers, one for each lookup in the
    // loop. The eighth lookup gets a good one.
    for (const Trouble trouble : {Trouble::Fail, Trouble::CutOff, Trouble::Garbage, Trouble::Stall}) Servers::Spoil("/country", trouble);
    for (const char* body : {"{}", "[\"DE\"]", "{\"country\":7}"}) Servers::Spoil("/country", Reply::Text(body));
    for (int spoiled = 0; spoiled < 7; ++spoiled)
    {
        Await(Profile::GetUserCountry());
        EXPECT_EQ(Profile::UserCountry(), "KR") << spoiled;
    }
    Await(Profile::GetUserCountry());
    EXPECT_EQ(Profile::UserCountry(), "JP");

    Sandbox::Settings::Set("offline", "1");
    // Offline, the lookup is over at once, with nothing to wait for.
    EXPECT_TRUE(Profile::GetUserCountry().IsDone());
}

TEST_F(PlatformCore, StoresAreFoundByLabelAndAbbreviation)
{
    EXPECT_EQ(StoreTypeExtensions::ToLabel(StoreType::GoogleStore), "android");
    EXPECT_EQ(StoreTypeExtensions::ToAbbr(StoreType(8)), "");
    EXPECT_EQ(StoreTypeExtensions::FromAbbr("GO"), StoreType::GoogleStore);
    // An unknown abbreviation gives None and a log line, not an exception.
    EXPECT_EQ(StoreTypeExtensions::FromAbbr("ios"), StoreType::None);
    EXPECT_THAT(said, HasSubstr("Unknown StoreAbbr: ios. It may perform"));
}
