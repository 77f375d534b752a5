/*
 * Checks how the game adapts to a phone and what it does when the phone is in trouble. Device
 * models and the stall counter are tested on plain values. The other tests run the game with a set
 * phone, memory, clock or server failure, then read the drawing settings, the log or the dump
 * files. They end with PlayAndKill, so no test depends on an orderly quit.
 */
#include "engine/device/Memory.h"
#include "engine/drawing/Atlas.h"
#include "engine/drawing/Quality.h"
#include "engine/store/Folders.h"
#include "foundation/logging/Compressor.h"
#include "game/app/diagnostics/ANRLogger.h"
#include "game/app/diagnostics/LogFileUploadManager.h"
#include "game/app/tuning/SpriteAtlasBinder.h"
#include "game/data/QualitySettingHandler.h"
#include "game/Prelude.h"
#include "platform/core/Profile.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "tests/GameTest.h"

using namespace Engine;
using Optimization::QualitySettingHandler, Optimization::SpriteAtlasBinder;

namespace
{

using DeviceTest = GameTest;

// Returns the name of the atlas that a request binds, or "nothing" if the callback is not called.
// The callback writes to a local variable, so it has to run before the request returns.
std::string BoundAs(const std::string& atlas)
{
    std::string name = "nothing";
    SpriteAtlasBinder::RequestLateBindingAtlas(atlas, [&](const auto& info) { name = info.atlasName; });
    return name;
}

}

TEST(DeviceModels, MatchWhenAllWordsOfAnEntryOccur)
{
    // One matching entry is enough. Its words are split at the comma and may occur in any order.
    EXPECT_TRUE(QualitySettingHandler::ContainsDevice({"vivo", "tab,galaxy"}, "samsung galaxy tab a"));
    // "galaxy" occurs but "a12" does not, and half an entry is no match.
    EXPECT_FALSE(QualitySettingHandler::ContainsDevice({"galaxy,a12"}, "galaxy s12"));
    EXPECT_FALSE(QualitySettingHandler::ContainsDevice({}, "anything"));
}

TEST_F(DeviceTest, AWeakPhoneDrawsLess)
{
    for (const bool isWeak : {false, true})
    {
        UsePhone(isWeak ? "weak" : "strong");
        // The two runs stand on either side of the memory limit, one unit apart.
        Prepare([&] { Sandbox::Command::Run({"memory", isWeak ? "3072" : "3073"}); });
        PlayAndKill([&]
        {
            WaitForTurn();
            EXPECT_EQ(Quality::TargetFrameRate, isWeak ? 45 : 60);
            EXPECT_NEAR(Quality::ResolutionScale(), isWeak ? 0.75 : 1, 0.001);
            EXPECT_EQ(Atlas::IsHalved("pieces"), isWeak);
            EXPECT_EQ(BoundAs("scenery"), isWeak ? "scenery_SD" : "scenery");
            if (isWeak) Shoot("weak_phone");

            // The forced choice overrides the phone's own, so even the weak phone binds the full
            // atlas.
            SpriteAtlasBinder::SetForceHdByTest(true);
            EXPECT_EQ(BoundAs("sandbox"), "sandbox");
            SpriteAtlasBinder::SetForceSdByTest(true);
            // Here the binding info names the _SD atlas while a request still binds the full one,
            // so the two are checked separately.
            EXPECT_EQ(SpriteAtlasBinder::CreateSpriteAtlasBindingInfo("sandbox")->atlasName, "sandbox_SD");
            EXPECT_EQ(BoundAs("sandbox"), "sandbox");
            EXPECT_EQ(BoundAs("NoSuchAtlas"), "nothing");

            GoToLobby();
            Tap("Settings");
            WaitFor("SettingPopup/Music");
            EXPECT_EQ(IsShown("SettingPopup/Notifications"), !isWeak);
        });
    }
}

TEST_F(DeviceTest, LowMemoryIsActedOnOnceAMinute)
{
    PlayAndKill([]
    {
        WaitForPage();
        Memory::RunsLow();
        // The first warning is noted but not acted on, as the missing "Allocated:" shows.
        EXPECT_TRUE(WasLogged("Called LowMemoryHandler_OnLowMemory") && !WasLogged("Allocated:"));
        // Moves the clock by hand, so the minute passes without playing through it.
        Frame.RealTime += 60;
        Memory::RunsLow();
        EXPECT_TRUE(WasLogged("LowMemoryHandler_OnLowMemory, Allocated:"));
        // The follow-up line is written when the next move is made, not with the warning itself.
        MakeMove();
        EXPECT_TRUE(WasLogged("After_LowMemoryHandler_OnLowMemory"));
    });
}

TEST(Stalls, AreFourChecksInARowWithTheFocusAndWithoutAFrame)
{
    // In a story c is a check, f a frame, and - and + are the focus lost and regained. The fifth
    // check finds the stall, four after the first. Checks without the focus neither count nor
    // reset: "ccc-c+cc" has 3 + 2 = 5, "ccc-ccc+c" just 3 + 1 = 4. A frame starts the count again.
    for (const auto& [story, isStall] :
         {std::pair{"cccc", false}, {"ccccc", true}, {"cccfccc", false}, {"ccc-ccc+c", false}, {"ccc-c+cc", true}})
    {
        ANRLogger::StallCounter counter;
        bool wasFound = false;
        // Check has to run at each c, as it moves the counter; |= still calls it after a stall was
        // found, where || would not.
        for (const char step : std::string_view(story))
            if (step == 'c') wasFound |= counter.Check();
            else if (step == 'f') counter.OnFrame();
            else counter.SetFocused(step == '+');
        EXPECT_EQ(wasFound, isStall) << story;
    }
}

TEST_F(DeviceTest, ADumpTellsWhatWentWrongThoughAPlayersConsoleIsOff)
{
    using LogFileUploader::LogFileUploadManager;
    PlayAndKill([]
    {
        WaitForPage();
        Vorteq::Profile::SetUserLv(Vorteq::Profile::LOG_REMOTE);
        LogFileUploadManager::Instance();
        // Both messages are logged while the console is off, and they must reach the dump all the
        // same.
        Q7NLogger::SetEnableLocalLog(false);
        Q7NLogger::LogWarning("no price");
        Q7NLogger::LogError(std::make_exception_ptr(std::runtime_error("no shop")));
        Q7NLogger::SetEnableLocalLog(true);
        // A failed upload leaves the dump in its folder, where the test can unpack and read it.
        Sandbox::Servers::Spoil("/logfiles", Sandbox::Trouble::Fail);
        LogFileUploadManager::Instance().Dispatch();
        const std::string dump = ReadFile(std::filesystem::directory_iterator(Folders::Data() / "LogDumps")->path());
        const std::string text = Q7NPlatform::GZipCompressor::Compressor::DecompressFromBytes(dump);
        EXPECT_THAT(text, testing::AllOf(testing::HasSubstr("no price"), testing::HasSubstr("no shop")));
    });
}

TEST_F(DeviceTest, ADumpStaysUntilTheServerHasIt)
{
    using LogFileUploader::LogFileUploadManager, Sandbox::Servers;
    PlayAndKill([]
    {
        WaitForPage();
        EXPECT_FALSE(LogFileUploadManager::CanSendLog());
        Vorteq::Profile::SetUserLv(Vorteq::Profile::LOG_REMOTE);
        // Sends a dump, gives the upload time to end, and returns how many dumps are still on
        // disk.
        const auto send = []
        {
            LogFileUploadManager::Instance().Dispatch();
            Wait(1.1);
            return std::ranges::distance(std::filesystem::directory_iterator(Folders::Data() / "LogDumps"));
        };
        Servers::Spoil("/logfiles", Sandbox::Trouble::Fail);
        EXPECT_EQ(send(), 1);
        EXPECT_EQ(send(), 0);
        // The first send fails and keeps its dump. The second sends that one again and its own: 1
        // + 2 = 3 requests.
        ASSERT_EQ(Servers::Requests("/logfiles").size(), 3u);
        EXPECT_THAT(Servers::Requests("/logfiles")[2].path, testing::HasSubstr("/log/zafflewardensmatch3/"));
        // Two sends are done, and eight more make ten. Sending is allowed before each of these and
        // refused after the tenth.
        for (int count = 2; count < 10; ++count)
        {
            EXPECT_TRUE(LogFileUploadManager::CanSendLog());
            send();
        }
        EXPECT_FALSE(LogFileUploadManager::CanSendLog());
    });
}
