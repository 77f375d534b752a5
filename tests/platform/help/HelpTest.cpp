/*
 * Drives the help desk from the calls of the game down to the conversation that the player sees.
 * Metadata goes through Help to the manager, which collects it until its configuration is built,
 * and the support side then finds it beside the message. The second test spans two starts, because
 * an answer that arrives in the first must still count as unread in the next.
 */
#include "platform/help/Help.h"

#include "engine/input/Input.h"
#include "platform/account/TalvorHelper.h"
#include "platform/core/Platform.h"
#include "platform/help/HelpShiftManager.h"
#include "sandbox/phone/NotificationTray.h"
#include "tests/GameTest.h"
#include "tests/sandbox/SandboxTest.h"

namespace
{

using Engine::Input, Q7NPlatform::Help, Q7NPlatform::HelpHelpshift::HelpShiftManager, Sandbox::Command, testing::HasSubstr;

using HelpDeskStart = SandboxTest;

TEST_F(HelpDeskStart, MetadataWaitsForItAndAnOpeningFails)
{
    const ExpectedFailure expected("NullReference");
    // Reports success although no manager exists yet, and the value is lost: the configuration
    // below does not contain it. Between Create and Initialize values are kept, and the later one
    // wins.
    EXPECT_TRUE(Help::SetCustomMetaData("dropped", "1"));
    const auto manager = HelpShiftManager::Create();
    Help::SetCustomMetaData("twice", "1");
    Help::SetCustomMetaData("twice", "2");
    EXPECT_FALSE(Help::ShowContact());

    manager->Initialize();
    const Engine::JsonObject metadata = manager->CreateConfigMap().at("customMetadata").as_object();
    EXPECT_EQ(metadata.at("twice"), "2");
    // The purchase count is left out as long as nobody has set it, rather than sent as zero.
    EXPECT_FALSE(metadata.contains("dropped") || metadata.contains("purchase_count"));
}

using HelpDesk = GameTest;

TEST_F(HelpDesk, ThePlayerReadsWritesAndIsAnswered)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        Vorteq::Platform::SetTotalPurchaseCount(3);
        Vorteq::Platform::SetTotalPurchaseAmount(12);
        Tap("Settings");
        Tap("SettingPopup/Support");
        Wait(0.5);
        Shoot("help/questions");
        Tap("PhoneHelpDesk/Question3");
        EXPECT_THAT(TextOf("Article/Question"), HasSubstr("purchase"));
        Shoot("help/answer");

        Tap("Article/Contact");
        Tap("Chat/Field");
        Input::Type("My coins are gone, and I had been saving them for the hammer!!");
        Step();
        // Removes one of the two exclamation marks, so the message that arrives ends in "the
        // hammer!".
        Input::PressKey(Engine::Key::Backspace);
        Command::Run({"offline"});
        Tap("Chat/Send");
        WaitFor("Chat/Offline");
        Command::Run({"online"});
        // Nothing is typed again: the text has to survive the failed attempt for this second tap
        // to send it.
        Tap("Chat/Send");
        EXPECT_THAT(TextOf("Chat/Messages"), HasSubstr("the hammer!|Thank you"));
        Shoot("help/conversation");
        Tap("SheetPositive");

        const std::string userId = Q7NPlatform::Talvor::TalvorHelper::UserId();
        // Numbers and truth values travel as quoted text, hence "3" and "false" in the expected
        // pieces.
        for (const std::string& told : {R"("talvor_user_id":")" + userId, std::string(R"("brindle_pu":"false")"),
                                        std::string(R"("purchase_count":"3","purchase_amount":"12","vid":")")})
            EXPECT_THAT(Command::Run({"support"}), HasSubstr(told));

        Command::Run({"answer", "Here they are."});
        EXPECT_EQ(TextOf("PhoneNotifications/Latest/Message"), "Here they are.");
    });
    Play([]
    {
        WaitForLobby();
        EXPECT_EQ(HelpShiftManager::Instance()->UnreadMessageCount, "1");
        Help::ShowContact();
        EXPECT_THAT(TextOf("Chat/Messages"), testing::EndsWith("Here they are."));
    });
}

}
