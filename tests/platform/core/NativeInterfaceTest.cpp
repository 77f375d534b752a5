/*
 * Checks the native bridge from the player's side. The dialog cases make a bridge call with a
 * callback, answer the sheet that comes up on the sandbox phone and check what the callback or the
 * data folder received; the others read return values, the Store or the log. The fixture has the
 * platform running before a case begins. OnSheet and Tap advance the frames themselves, so a case
 * need not step the program between a call and its answer.
 */
#include "platform/core/native/NativeInterface.h"

#include "engine/device/ProtectedStorage.h"
#include "engine/text/Text.h"
#include "platform/core/PlatformContext.h"
#include "platform/spare/MemoryReporter.h"
#include "tests/platform/core/PhoneTest.h"

using namespace Engine;
using namespace Vorteq;
using Sandbox::Sheet;
using testing::ElementsAre, testing::HasSubstr;

class NativeBridge : public PhoneTest
{
protected:
    void SetUp() override
    {
        // The base has to go first: it installs the sandbox that StartPlatform then configures and
        // runs on.
        PhoneTest::SetUp();
        StartPlatform();
    }
};

TEST_F(NativeBridge, AlertsComeOneAfterTheOtherAndEachHearsItsOwnAnswer)
{
    const ExpectedFailure expected("a careless caller");
    std::vector<std::string> answers;
    const auto note = [&](std::string name) { return [&, name](bool yes) { answers.push_back(name + (yes ? " yes" : " no")); }; };
    // An alert without a callback still takes its turn, and the throwing one after it must not
    // keep A, B and C from being shown.
    NativeInterface::ShowAlert("Silent", "m", "OK", {});
    NativeInterface::ShowAlert("Careless", "m", "OK", [](bool) { throw std::runtime_error("a careless caller"); });
    Platform::SystemAlert("A", "m", "Delete", "Keep", note("A"));
    Platform::SystemAlert("B", "m", "Keep", "Delete", note("B"));
    Platform::SystemAlert("C", "m", "OK", "", note("C"));
    EXPECT_EQ(PlatformContext::Instance()->recoverPoint, "alert");

    // One tap per alert in the order of the calls: the first two close Silent and Careless, the
    // third gives "A yes" and the fourth "B no".
    for (const char* button : {"SheetPositive", "SheetPositive", "SheetPositive", "SheetNegative"}) Tap(OnSheet(button));
    // C was given an empty second label, so its negative button is inactive. Back still closes the
    // alert and counts as a no.
    EXPECT_FALSE(OnSheet("SheetNegative").IsActive());
    PressBack();
    EXPECT_THAT(answers, ElementsAre("A yes", "B no", "C no"));
    EXPECT_FALSE(Sheet::Front());
}

TEST_F(NativeBridge, ALinkLeadsOutOfTheGameAndBackToItsAlert)
{
    struct Game : Component
    {
        std::string heard;
        void OnFocus(bool hasFocus) override { heard += hasFocus ? "focus " : "blur "; }
        void OnPause(bool isPaused) override { heard += isPaused ? "pause " : "resume "; }
        // Records "input" if a touch or a released Escape reaches the game. The expected text
        // below has none, so taps and Back on the sheets must stay away from it.
        void OnUpdate() override { heard += Input::WentUp(Key::Escape) || !Input::Touches().empty() ? "input " : ""; }
    };
    const Game& game = Node::Create("Game")->Add<Game>();
    int returns = 0;
    Platform::OnEnterFromApplicationPause.Add([&] { ++returns; });
    std::optional<bool> answer;
    // The links are listed in the opposite order to the text, so the tap on "Terms" must be
    // matched by its words; its address is the one at the same index, 1.
    NativeInterface::ShowAlertWithLinks("Notice", "Read the Terms and the Policy.", "OK", {"Policy", "Terms"},
                                        {"https://sandbox.invalid/policy", "https://sandbox.invalid/terms"},
                                        [&](bool yes) { answer = yes; });

    Node& message = OnSheet("Message");
    // Counting from 0, character 11 of the message is the "r" of "Terms". Halfway between corners
    // 0 and 2 lies a point inside that letter.
    const TextCharacter letter = message.Get<Text>()->Characters().at(11);
    Tap(message, (letter.corners[0] + letter.corners[2]) / 2);
    EXPECT_EQ(Sheet::Front()->caption, "https://sandbox.invalid/terms");
    PressBack();
    EXPECT_EQ(Sheet::Front()->title, "Notice");
    // This tests that the optional is empty: Back closed the page but gave the alert no answer.
    EXPECT_FALSE(answer);
    Tap(OnSheet("SheetPositive"));
    EXPECT_EQ(answer, true);
    EXPECT_EQ(game.heard, "blur pause resume focus ");
    EXPECT_EQ(returns, 0) << "the app had sent the player away itself";
}

TEST_F(NativeBridge, APictureIsSharedOnlyOnceItIsAllowed)
{
    const Picture picture{1, 1, {{1, 2, 3, 255}}};
    std::optional<bool> wasCancelled;
    NativeInterface::ShowShare("Look", "Level 5", picture, [&](bool isCanceled) { wasCancelled = isCanceled; });
    Tap(OnSheet("SheetPositive"));
    Tap(OnSheet("SheetNegative"));
    // Exchanging the value for an empty optional also clears it, so the check after the second
    // call can't see this old answer.
    EXPECT_EQ(std::exchange(wasCancelled, {}), true);
    EXPECT_FALSE(exists(Folders::Data() / "shot.png"));

    NativeInterface::ShowShare("Look", "Level 5", picture, [&](bool isCanceled) { wasCancelled = isCanceled; });
    // This time the choice is reached without a positive tap before it.
    Tap(OnSheet("SheetChoice1"));
    EXPECT_EQ(Picture::FromPng(ReadFile(Folders::Data() / "shot.png")).pixels, picture.pixels);
    // The optional is still empty, so sharing the picture has not called back at all, not even
    // with false.
    EXPECT_FALSE(wasCancelled);
}

TEST_F(NativeBridge, OnlyAPhotoThatWasTakenIsReported)
{
    std::vector<std::string> paths;
    // The declined photo comes first. Exactly one path at the end therefore means that declining
    // added nothing, not even an empty path.
    for (const char* button : {"SheetNegative", "SheetPositive"})
    {
        NativeInterface::TakePhoto(4, 3, "../me.png", [&](const std::string& path) { paths.push_back(path); });
        Tap(OnSheet(button));
    }
    // The leading "../" is dropped and the file lands in the pictures folder. This is an ASSERT
    // because paths[0] is read next.
    ASSERT_THAT(paths, ElementsAre((Folders::Data() / "pictures/me.png").string()));
    EXPECT_EQ(Picture::FromPng(ReadFile(paths[0])).width, 4);
}

TEST_F(NativeBridge, TheVendorIdentifierHashesAnIdThatStays)
{
    Store::Main().SetString("DeviceUniqueId", "abc");
    EXPECT_EQ(NativeInterface::VendorIdentifier(), "900150983cd24fb0d6963f7d28e17f72");

    const std::string zeros = "00000000-0000-0000-0000-000000000000";
    // With this id in both places neither is used: a new one ending in "_GUID" is made and stored
    // under DeviceUniqueId.
    Store::Main().SetString("DeviceUniqueId", zeros);
    ProtectedStorage::Get().Write("advertising_id", zeros);
    const std::string generated = NativeInterface::VendorIdentifier();
    EXPECT_THAT(said, HasSubstr("advertising_id is default value"));
    EXPECT_THAT(Store::Main().GetString("DeviceUniqueId"), testing::EndsWith("_GUID"));
    // Another advertising id no longer matters, because the stored id is found first and the hash
    // stays the same.
    ProtectedStorage::Get().Write("advertising_id", "late");
    EXPECT_EQ(NativeInterface::VendorIdentifier(), generated);
}

TEST_F(NativeBridge, AFailingBridgeGivesTheFailureValues)
{
    EXPECT_FALSE(NativeInterface::IsTablet());
    // Taking the plugin away makes the calls below fail, and each must return its own failure
    // value instead of throwing.
    Service<AndroidPlugin>::Install(nullptr);
    const ExpectedFailure expected("nobody has installed Engine::AndroidPlugin");
    EXPECT_FALSE(Services::Verify());
    EXPECT_EQ(NativeInterface::GetAvailableMemoryByMegabytes(), -1e9f);
    EXPECT_EQ(NativeInterface::HasPermission("camera"), -999999999);
    EXPECT_FALSE(NativeInterface::CanOpenURL("https://sandbox.invalid"));
}

TEST_F(NativeBridge, TrimmedMemoryIsReported)
{
    Sandbox::Settings::Set("memory", "3712");
    MemoryReporter::StartReporting();
    // A second start only logs that reporting is already on.
    MemoryReporter::StartReporting();
    EXPECT_THAT(said, HasSubstr("MemoryReporter aleady running..."));
    // The drop to 1000 leads to the trim notice, yet the line still ends in 3712, so the total is
    // the one from before the drop.
    Sandbox::Settings::Set("memory", "1000");
    Program::Steps(60);
    EXPECT_THAT(said, testing::ContainsRegex("MemoryReporter.OnTrimMemory\\(10\\) : [0-9]+/3712mb"));
}
