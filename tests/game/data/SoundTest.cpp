/*
 * Checks what the player hears and feels, through SimpleSound, VQSoundHelper and the vibration
 * helpers. The fixture installs the sandbox and steps a few frames; the sound tests then play
 * clips, step the program on and compare Heard(), a text of clips and volumes. Fades and pauses
 * run with the steps, so a changed fade time also changes the volumes expected after a given
 * number of steps.
 */
#include "engine/core/Program.h"
#include "engine/scene/Scene.h"
#include "game/data/SettingsHandler.h"
#include "game/data/SimpleSound.h"
#include "game/data/VibrationHelper.h"
#include "platform/sound/VQSound.h"
#include "platform/sound/VQSoundHelper.h"
#include "sandbox/phone/PhoneVibrator.h"
#include "sandbox/Sandbox.h"
#include "tests/foundation/FoundationTest.h"

using namespace Engine;

struct SoundTest : FoundationTest
{
    SoundTest()
    {
        Sandbox::Install();
        Program::Steps(10);
    }
    ~SoundTest() override { Sandbox::Remove(); }

    /// The clips that play, each with its volume.
    static std::string Heard()
    {
        std::string heard;
        for (const AudioSource* source : Scenes::Kept().Root().GetAllBelow<AudioSource>())
            if (source->IsPlaying()) heard += fmt::format("{} {:.1f};", source->Clip()->Name(), source->Volume());
        return heard;
    }
};

TEST_F(SoundTest, EffectsKeepTheirDistanceAndALoopCanBeStopped)
{
    SimpleSound::Play("popup", true);
    Program::Steps(2);
    SimpleSound::Play("popup", true, 0.05f, 0.2f);
    Program::Steps(2);
    // The second call came two steps after the first, within 0.05 seconds, and was dropped. This
    // one comes four steps after the first and is heard.
    SimpleSound::Play("popup", true, 0.05f, 0.5f);
    EXPECT_EQ(Heard(), "popup 1.0;popup 0.5;");
    SimpleSound::Stop("popup");
    SimpleSound::Stop("popup");
    Store::Main().SetInt("Sound.enableSFX", 2);
    SimpleSound::Play("boing3");
    SimpleSound::Play("nothing");
    EXPECT_EQ(Heard(), "");
    EXPECT_TRUE(Said("해당 사운드를 찾을 수 없음: nothing"));
    SimpleSound::Stop("bgm_play");
    EXPECT_TRUE(Said("해당 사운드가 재생 중이 아님: bgm_play"));
}

TEST_F(SoundTest, AFadingTrackStartsAfresh)
{
    SimpleSound::PlayBGM("bgm_play");
    SimpleSound::PlayBGM("bgm_play");
    SimpleSound::StopBGM(-1);
    SimpleSound::PlayBGM("bgm_play");
    // The stopped track is still fading, half gone after 30 steps, while the new one already plays
    // at full volume beside it.
    Program::Steps(30);
    EXPECT_EQ(Heard(), "bgm_play 0.5;bgm_play 1.0;");
    Program::Steps(32);
    EXPECT_EQ(Heard(), "bgm_play 1.0;");
    SimpleSound::StopBGM();
    EXPECT_EQ(Heard(), "");
}

TEST_F(SoundTest, TheBankKeepsLimitsAndVolumes)
{
    VQSoundHelper::SetVolumeSFX(0.8f);
    VQSoundHelper::SetMaxChannelForClip("popup", 2);
    for (int i = 0; i < 3; ++i) VQSoundHelper::Play("popup", 0.5f, true);
    EXPECT_TRUE(Said("VQSoundHelper : ChannelCount(2) for clip[popup] exceeded. skipping.."));
    VQSoundHelper::PlayOnce("boing3", 1, true);
    VQSoundHelper::PlayOnce("boing3", 1, true);
    VQSoundHelper::PlayBGM("bgm_main", 0, true, false);
    EXPECT_EQ(Heard(), "popup 0.4;popup 0.4;boing3 0.8;bgm_main 1.0;");
    // The new volume replaces that of the sounds in play, so popup goes to 0.2 and not to 0.5 *
    // 0.2.
    VQSoundHelper::SetVolumeSFX(0.2f);
    EXPECT_EQ(Heard(), "popup 0.2;popup 0.2;boing3 0.2;bgm_main 1.0;");
    VQSoundHelper::SetEnableSFX(true);
    EXPECT_FALSE(Store::Main().HasKey("Sound.enableSFX"));
    VQSoundHelper::PlayBGM("nothing");
    EXPECT_TRUE(Said("VQSound.PlayBGM fail : clip not found nothing"));
    EXPECT_TRUE(VQSound::Instance().IsPlayingBGM(0));
}

TEST_F(SoundTest, AChannelChangesTracksWithAPause)
{
    VQSoundHelper::PlayBGM("bgm_main");
    Program::Steps(31);
    VQSoundHelper::PlayBGM("bgm_play");
    // A fade takes about 30 steps, so 18 of them leave 0.4. The new track begins to rise only
    // after the old one has ended and a pause has passed.
    Program::Steps(18);
    EXPECT_EQ(Heard(), "bgm_main 0.4;");
    Program::Steps(42);
    EXPECT_EQ(Heard(), "bgm_play 0.4;");

    VQSoundHelper::PlayBGM("bgm_main");
    Program::Steps(40);
    VQSoundHelper::PlayBGM("bgm_play"); // in the pause: what was to come is never heard
    Program::Steps(15);
    EXPECT_EQ(Heard(), "bgm_play 0.5;");

    VQSoundHelper::PlayBGM("bgm_main");
    Program::Steps(40);
    // Switched off during the pause. The 35 steps that follow are enough for the waiting track to
    // be heard if it were still to come.
    VQSoundHelper::SetEnableBGM(false);
    EXPECT_EQ(Heard(), "");
    Program::Steps(35);
    EXPECT_EQ(Heard(), "");
}

TEST_F(SoundTest, PulsesKeepTheirPaceAndStopWithTheSwitch)
{
    using Power = VibrationHelper::Power;
    using Interval = VibrationHelper::Interval;
    Sandbox::PhoneVibrator& motor = Sandbox::PhoneVibrator::Installed();
    SettingsHandler::InitializeInGameSettings();
    ASSERT_TRUE(SettingsHandler::ToggleHapticSetting()) << "it is off for a new player";
    SettingsHandler::InitializeInGameSettings();
    for (const auto& [interval, power, milliseconds] :
         {std::tuple{Interval::Short, Power::Medium, 89}, {Interval::Medium, Power::Heavy, 160}, {Interval::Long, Power::Light, 200}})
    {
        motor.pulses = 0;
        VibrationHelper::VibrateRepeat(2, interval, power);
        // Half a millisecond before the interval ends there is one pulse, and a millisecond later
        // there are two, which pins the pace to the number in the table.
        Program::Step(float(milliseconds - 0.5) / 1000);
        EXPECT_EQ(motor.pulses, 1) << milliseconds;
        Program::Step(0.001f);
        EXPECT_EQ(motor.pulses, 2) << milliseconds;
    }
    VQSoundHelper::Vibrate(40, Vibration::IOSVibrationType::HEAVY);
    VibrationHelper::VibrateRepeat(0, Interval::Long, Power::Heavy);
    VibrationHelper::VibrateRepeat(8, Interval::Long, Power::Heavy);
    EXPECT_FALSE(SettingsHandler::ToggleHapticSetting());
    Program::Steps(120);
    VQSoundHelper::Vibrate(40, Vibration::IOSVibrationType::HEAVY);
    // Two pulses are left from the last row and two are new, though eight were asked for: the
    // switch ends the series. The second buzz adds nothing to the 40 ms either.
    EXPECT_EQ(motor.pulses, 4);
    EXPECT_EQ(motor.buzzedMilliseconds, 40);

    EXPECT_TRUE(SettingsHandler::ToggleHapticSetting());
    motor.hasMotor = false;
    SettingsHandler::InitializeInGameSettings();
    // The default of -1 shows that the 0 was really stored.
    EXPECT_EQ(Store::Main().GetInt("Sound.enableHaptic", -1), 0);
}
