/*
 * Leads a player to sights that opening a single popup or page does not show, such as loading
 * screens, chats, lessons and notices. Each test hands Visit a script, and Visit runs it in a new
 * game for each shape and language. The script brings up a sight and calls Look, which checks the
 * texts and, if SCREENS is set, writes a numbered picture. Once all games are over, the pictures
 * are gathered into one sheet. Waits before a Look are part of the test, as they pick the moment
 * of an animation that is seen.
 */
#include "engine/device/Phone.h"
#include "engine/interface/InputField.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "engine/store/Folders.h"
#include "engine/text/Text.h"
#include "game/app/Director.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/BoosterHandler.h"
#include "game/boosters/loading_tips/NormalLoadingPageRoot.h"
#include "game/economy/shop/bundle_views/BundleContents.h"
#include "game/events/daily_dice_quest/DailyDiceQuest.h"
#include "game/events/daily_dice_quest/MainPopup.h"
#include "game/events/daily_dice_quest/SmallPopups.h"
#include "game/events/season_pass/PassEvent.h"
#include "game/flow/level_popups/RibbonPopups.h"
#include "game/flow/tutorial/TutorialManager.h"
#include "game/flow/tutorial/TutorialPopup.h"
#include "game/levels/DynamicThemeHelper.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/profile/InputNamePopup.h"
#include "game/play/CustomPlayGameController.h"
#include "game/play/PlayPage.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/social/team_events/BandChestPopups.h"
#include "game/social/team_events/TeamCandyJarHelper.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/PopupUtility.h"
#include "game/ui/ToastMessageAnim.h"
#include "platform/band/Band.h"
#include "platform/band/TeamDBController.h"
#include "platform/consent/account/AccountDeletionHelper.h"
#include "platform/consent/account/SessionExpiredHelper.h"
#include "platform/consent/VQConsentHelper.h"
#include "platform/core/Platform.h"
#include "sandbox/backend/people/People.h"
#include "sandbox/Command.h"
#include "sandbox/Settings.h"
#include "sandbox/WorldTime.h"
#include "tests/Await.h"
#include "tests/game/economy/ads/Watching.h"
#include "tests/game/economy/shop/Buying.h"
#include "tests/screens/ContactSheet.h"
#include "tests/screens/Wishes.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pages/PageManager.h"

using namespace Engine;
using namespace Q7NModule::VQConsent;
using Q7NModule::Thimbrel::PageManager;
using Sandbox::Command;
namespace fs = std::filesystem;

namespace
{

/// What the player sees that is no popup and no page's first sight. Where SCREENS asks for pictures, as ScreensTest does, all of a test
/// come onto the sheet build/pictures/sights/NAME.png. Otherwise it looks only whether the words fit, in the language with the longest.
class Sights : public GameTest
{
protected:
    /// Starts a game of a fresh player for each shape and language, and runs the script in it.
    void Visit(int cleared, const Script& script, const char* country = "")
    {
        // SaveSheet takes whatever lies in this folder, so pictures of an earlier run must go
        // first.
        if (IsPictured()) fs::remove_all(folder);
        for (const ScreenShape shape : wishes.shapes)
            for (const DeviceLanguage language : IsPictured() ? wishes.pictured : std::vector{DeviceLanguage::Spanish})
            {
                SCOPED_TRACE(fmt::format("{} at {}", NameOf(language), shape.Name()));
                at = fmt::format("{}_{}", NameOf(language), shape.Name());
                UsePhone(at);
                PrepareCleared(cleared);
                // The language and the country are settled before the game starts, so that even
                // its first screen has them. An empty country leaves the setting alone.
                Prepare([&]
                {
                    Sandbox::Settings::Set("language", NameOf(language));
                    if (*country) Command::Run({"country", country});
                });
                // Numbers begin again in each game, so the same sight gets the same folder name in
                // every language and shape.
                number = 0;
                PlayAndKill([&]
                {
                    shape.Use();
                    script();
                });
            }
        if (IsPictured()) SaveSheet();
    }

    static void Look(std::string_view name)
    {
        // Things that outlive a change of scene hang in the kept scene, which is checked apart
        // from the others.
        for (const Ref<Scene>& scene : Scenes::All()) ExpectTextsToFit(scene->Root());
        ExpectTextsToFit(Scenes::Kept().Root());
        // The second Look of the test Lobby, named ShopTab, gives the folder
        // sights/Lobby/02_ShopTab with one file per language and shape. Two digits keep the
        // folders in the order of the script when they are sorted by name.
        if (IsPictured()) Shoot(fmt::format("sights/{}/{:02}_{}/{}", TestName(), ++number, name, at));
    }

    static void LookAtTheSplash()
    {
        // The picture must come after the splash has loaded and before the lobby replaces it,
        // hence just two frames.
        WaitUntil([] { return Director::IsSplashLoadingEnd; });
        Step(2);
        Look("Splash");
    }

private:
    // Any value counts, even an empty one; only a missing variable turns the pictures off.
    static bool IsPictured() { return std::getenv("SCREENS"); }
    static std::string TestName() { return testing::UnitTest::GetInstance()->current_test_info()->name(); }

    void SaveSheet() const
    {
        std::vector<fs::path> sights(fs::directory_iterator(folder), {});
        // A directory is listed in no certain order, and the numbers in front of the names restore
        // that of the script.
        std::ranges::sort(sights);
        std::vector<ContactSheet::Row> rows;
        for (const fs::path& sight : sights)
            for (const ScreenShape shape : wishes.shapes)
            {
                ContactSheet::Row row;
                for (const DeviceLanguage language : wishes.pictured)
                    if (const fs::path file = sight / fmt::format("{}_{}.png", NameOf(language), shape.Name()); fs::exists(file))
                        row.push_back(ContactSheet::Shrunk(Picture::FromPng(ReadFile(file)), shape.SheetHeight()));
                if (!row.empty()) rows.push_back(std::move(row));
            }
        // The sheet lies beside the folder and not in it, or the next listing would take it for a
        // sight.
        ContactSheet::Save(rows, folder.string() + ".png");
    }

    // Both are static because Look is, which lets scripts without captures call it.
    static inline std::string at;
    static inline int number = 0;
    const ScreenWishes wishes;
    const fs::path folder = fs::absolute("build/pictures/sights") / TestName();
};

TEST_F(Sights, Splash) { Visit(5, LookAtTheSplash); }

TEST_F(Sights, SplashAtChristmas)
{
    PrepareCleared(5);
    Play([]
    {
        WaitForLobby();
        // The span is counted from the present moment, so the calendar lands on 20 December
        // wherever it stood before.
        Pass(DateTime(2027, 12, 20) - DateTime::Now()); // the phones share the calendar
    });
    Visit(5, LookAtTheSplash);
}

TEST_F(Sights, SugarDice)
{
    AllowEvents({"DailyDiceQuest"});
    Visit(110, []
    {
        using Custom::DailyDiceQuest::DailyDiceQuestMainPopup, Custom::DailyDiceQuest::QuestOfToday, Custom::DailyDiceQuest::TheEvent;
        // Marked as shown, so that the lesson does not lie over the popup.
        TheEvent().HasShownTutorial = true;
        WaitForLobby();
        // Five quests fit on the board at a time. The three lists together show all quests from 0
        // to 11, and the last is filled up with ones seen before.
        for (const std::vector<int>& quests : {std::vector{0, 1, 2, 3, 4}, {5, 6, 7, 8, 9}, {10, 11, 0, 4, 2}})
        {
            // The list is replaced before the popup is made and each of the five quests is started
            // anew, so the board shows these and not the ones drawn for the day.
            SavedNumbers("Quest_CurrentSeasonQuestIndexList") = quests;
            for (int i = 0; i < 5; ++i) QuestOfToday(i).OnStart(5);
            ::PopupUtility::Show<DailyDiceQuestMainPopup>(false);
            Tap("CheckBoard");
            Wait(1.2);
            Look("Quests");
            Tap("DailyDiceQuestMainPopup/Close");
            WaitUntilGone("DailyDiceQuestMainPopup");
        }
        ::PopupUtility::Show<Custom::DailyDiceQuest::DailyDiceQuestGainDicePopup>({5, {}});
        WaitFor("DailyDiceQuestGainDicePopup");
        // The popup is seen twice: after 0.8 seconds while it counts, and two seconds later with
        // its result.
        Wait(0.8);
        Look("Count");
        Wait(2);
        Look("Gained");
    });
}

TEST_F(Sights, GoldenCup)
{
    AllowEvents({"MarshmallowCup"});
    Visit(300, []
    {
        WaitForTheStore();
        // The offer comes up by itself in the lobby, so the script waits for it and taps no icon.
        // Each popup here leads to the next, and the order of taps cannot be changed.
        WaitFor("MarshmallowCupStartPopup");
        Wait(1);
        Look("Offer");
        Tap("MarshmallowCupStartPopup/Join");
        WaitFor("MarshmallowCupRewardedPopup");
        Wait(1);
        Look("Lives");
        Tap("MarshmallowCupRewardedPopup/Claim");
        WaitFor("UITutorialPopup");
        Wait(1);
        Look("Lobby");
        Tap("MarshmallowCupBanner");
        Wait(2);
        Look("Hall");
        Tap("MarshmallowCupMainPopup/Close");
        WaitForLobby();
        Tap("Start/Play");
        Wait(1);
        Look("Ready");
        Tap("MarshmallowCupReadyPopup/Play");
        // The level is looked at only when the player may move, past its opening.
        WaitForTurn();
        Look("Level");
    });
}

TEST_F(Sights, Lobby)
{
    Visit(5, []
    {
        WaitForTheStore();
        WaitForLobby();
        Wait(1);
        Look("Home");
        // The tab's name serves both as the thing to tap and as the name of the sight.
        for (const char* tab : {"ShopTab", "LeaderBoardTab", "TeamTab", "EventTab"})
        {
            Tap(tab);
            Wait(1);
            Look(tab);
        }
    });
}

TEST_F(Sights, Rankings)
{
    Visit(150, []
    {
        WaitForTheStore();
        WaitForLobby();
        Tap("LeaderBoardTab");
        for (const char* list : {"Regions/Country", "Groups/Teams", "Groups/Friends", "Groups/Players"})
        {
            Tap(fmt::format("RankingTab/{}", list));
            Wait(1);
            // Keeps what follows the slash: Groups/Teams becomes Teams, which can be part of a
            // file name without opening another folder.
            Look(std::string_view(list).substr(std::string_view(list).find('/') + 1));
        }
        Tap("RankingTab/List/Table/Content/RankingRow");
        Wait(0.3);
        Look("Bubble");
    });
}

TEST_F(Sights, Teams)
{
    Visit(60, []
    {
        // Sets the field's value directly, without a keyboard.
        const auto writes = [](std::string_view field, const char* words) { WaitFor(field).Get<InputField>()->SetValue(words); };
        WaitForTheStore();
        WaitForLobby();
        Q7NPlatform::Band::Band::SetMyUserName("Biscuit");
        Tap("TeamTab");
        WaitFor("Band_TeamListItem");
        Wait(1);
        Look("Search");
        // A name that no team is expected to have, to bring up the empty result.
        writes("TeamTabView/Search/Name", "zzz");
        Tap("TeamTabView/Search/Search");
        Wait(1.5);
        Look("Nothing");
        Tap("TeamTabView/Tabs/Join");
        Tap("Band_TeamListItem/View");
        Wait(1);
        Look("Team");
        Tap("TeamInfoPopup/Close");
        Tap("TeamTabView/Tabs/Create");
        Wait(0.5);
        Look("Create");
        writes("Create/Card/Form/Name", "Night Owls");
        Tap("Create/Card/Create");
        // The chat line appears once the team exists; only then can somebody apply to it.
        WaitFor("TeamTabView/Group/Line");
        Command::Run({"apply"});
        Tap("Band_ChatJoinRequest/Accept");
        // A reference and not a copy, so the wait below sees the member that the server adds.
        const auto& members = Q7NPlatform::Band::TeamDBController::Instance().TeamData().Members;
        // Without this wait, std::next could step to the end of a list that holds only the player.
        WaitUntil([&] { return members.size() == 2; });
        const std::string mate = std::next(members.begin())->second.UserName;
        Command::Run(
            {"say", mate, "Hi! I brought marzipan for everybody, and a really long story about a bear who lost his hat in the meadow."});
        // Together with the long message, the second application and the player's own words, this
        // puts the different kinds of chat entries into one picture.
        Command::Run({"ask-lives", mate});
        Command::Run({"apply"});
        writes("Line/Words", "Welcome :)");
        Tap("Line/Send");
        Wait(1.5);
        Look("Chat");
        Tap("TeamTabView/Group/Top");
        Tap("TeamInfoPopup/Band_TeamMemberListItem");
        Wait(0.5);
        Look("Member");
        Tap("TeamInfoPopup/Edit");
        Wait(0.7);
        Look("Edit");
        Tap("TeamEditPopup/Close");
        Tap("TeamInfoPopup/Close");
        // The notice appears in the open tab, so the popups above it are closed first.
        Command::Run({"offline"});
        WaitFor("TeamTabView/NoConnection");
        Wait(2);
        Look("Offline");
        Command::Run({"online"}); // for the next visit
    });
}

TEST_F(Sights, BalloonRace)
{
    AllowEvents({"zaffle3-race"});
    Visit(150, []
    {
        Command::Run({"season", "race", "next"}); // each visitor has the whole of one before him
        WaitForTheStore();
        WaitForLobby();
        Wait(1);
        Look("Icon");
        Tap("MerrikRaceIcon");
        Wait(1);
        Look("Offer");
        Q7NPlatform::Band::Band::SetMyUserName("Biscuit");
        Tap("MerrikRaceEnterPopup/Join");
        Wait(1);
        Look("Lives");
        Tap("EventStartRewardPopup/Claim");
        Tap("MerrikRaceProgressPopup/Play");
        WaitForLobby();
        // The race needs time to pass before the balloons stand apart; the two hours go by in the
        // lobby, after the race has been joined.
        Pass(TimeSpan::FromHours(2));
        Wait(1.5); // at midnight the lobby is drawn anew
        WaitForLobby();
        Tap("MerrikRaceIcon");
        Wait(2);
        Look("Balloons");
        Tap("MerrikRaceProgressPopup/Medal");
        Wait(0.5);
        Look("Prize");
        Tap("MerrikRaceProgressPopup/Info");
        Wait(2);
        Look("Lesson");
    });
}

TEST_F(Sights, HeroRush)
{
    AllowEvents({"MerrikRush", "zaffle3-race"});
    Visit(150, []
    {
        WaitForTheStore();
        WaitForLobby();
        Q7NPlatform::Band::Band::SetMyUserName("Biscuit");
        // The tab is opened before joining, so its tiles are seen with the event still on offer.
        Tap("EventTab");
        Wait(1.5);
        Look("Tiles");
        Tap("HeroRushTile/Open");
        Wait(1);
        Look("Offer");
        Tap("HeroRushJoinPopup/Join");
        WaitFor("UITutorialPopup");
        Wait(1);
        Look("Icon");
        Tap("HeroRushIcon");
        WaitFor("HeroRushMainPopup");
        // The lesson can be tapped away only when this is there, so its text is complete by then.
        WaitFor("UITutorialPopup/TapToContinue");
        Look("Lesson");
        Tap("HeroRushMainPopup/Info");
        Wait(2);
        Look("Rules");
        Tap("HeroRushTutorialPopup/Curtain");
        Tap("HeroRushMainPopup/2");
        Wait(0.5);
        Look("Prize");
    });
}

TEST_F(Sights, SeasonPassLesson)
{
    AllowEvents({"SeasonPass"});
    // Set before Visit, so the games start in the season of this date and not in January.
    Calendar::FollowFrames(DateTime(2024, 11, 4, 12));
    Visit(31, []
    {
        WaitForLobby();
        // A key is earned before the popup opens, which gives the lesson something to hand over at
        // the door.
        PassEvent::Instance().EarnKey();
        PassEvent::Instance().OpenMainPopup();
        WaitFor("UITutorialPopup");
        Tap("SeasonPassDoor/Take");
        for (const char* step : {"Keys", "GoldenDoor"})
        {
            WaitFor("UITutorialPopup/TapToContinue");
            Wait(1);
            Look(step);
            // A tap at a fixed point moves the lesson on. The two frames let the old step go, or
            // the next wait might be met by its text.
            TapAt({360, 1200});
            Step(2);
        }
    });
}

TEST_F(Sights, TeamSweetShop)
{
    Prepare([] { Sandbox::People::All().at(0).Cleared(Sandbox::WorldTime()); }); // the world begins
    PassDays(1);
    // The order counts: the world begins, a day later the event starts, and a day and a half after
    // that the first visitor arrives to find it under way.
    Prepare([] { Command::Run({"team-event", "start"}); });
    PassDays(1.5);
    Visit(60, []
    {
        const auto& teams = Q7NPlatform::Band::TeamDBController::Instance();
        WaitForTheStore();
        Q7NPlatform::Band::Band::SetMyUserName("Biscuit");
        WaitForLobby();
        // A join must wait until the server has told whether the player already has a team.
        WaitUntil([&] { return teams.IsMyDataKnown(); });
        // Looks for a team that takes a player with 60 levels at once and has 13 to 19 members, so
        // there is room left. The world must hold at least one such team, as the result is used
        // unchecked.
        const auto open = std::ranges::find_if(Sandbox::People::Teams(), [](const Sandbox::People::Team& team)
        { return !team.isPrivate && team.requiredLevel < 60 && team.members.size() > 12 && team.members.size() < 20; });
        Await(Q7NPlatform::Band::TeamDBController::Instance().JoinTeamAsync(open->id, "BySearch"));
        WaitUntil([] { return IsShown("TeamCandyJarIcon"); });
        Wait(1);
        Look("Icon");
        Tap("TeamCandyJarIcon");
        Wait(1);
        Look("Offer");
        Tap("TeamCandyJarStartPopup/Join");
        Tap("EventStartRewardPopup/Claim");
        WaitFor("TeamCandyJarMainPopup");
        Wait(2);
        Look("Shop");
        auto& jars = Custom::TeamCandyJarHelper::Manager(); // an earlier visitor may have filled the first one
        // Brings the total to 170 whatever came before: from 0 it sends 170, from 120 only 50, and
        // from 200 the least possible, 1.
        Await(jars.SendPoint(std::max(170 - jars.Progress().TotalPoints, 1)));
        Tap("TeamCandyJarMainPopup/Close");
        Tap("TeamCandyJarIcon");
        WaitFor("TeamCandyJarRewardedPopup");
        Wait(4.5);
        Look("Jar");
        // How many rewards come up depends on the jars filled, so they are claimed until the third
        // jar can be tapped. In between the frames run on, as neither may be within reach during
        // an animation.
        while (!CanTap("TeamCandyJarMainPopup/Jar3"))
            if (CanTap("TeamCandyJarRewardedPopup/Claim")) Tap("TeamCandyJarRewardedPopup/Claim");
            else Step(10);
        Tap("TeamCandyJarMainPopup/Jar3");
        Wait(0.5);
        Look("Prizes");
        Tap("TeamCandyJarMainPopup/Close");
        Tap("EventTab");
        Wait(1);
        Look("Tile");
        // The chest's popup draws from this state, so it is lent that of the running event before
        // it opens.
        Custom::BandChestManager::SetState(Custom::TeamCandyJarHelper::Manager().State());
        ::PopupUtility::Show<Custom::BandChestPopup>();
        WaitFor("BandChestPopup/List");
        Wait(1);
        Look("StarChest");
        Tap("BandChestPopup/Level");
        Wait(0.5);
        Look("ChestLevel");
    });
}

TEST_F(Sights, LobbyLater)
{
    Visit(147, []
    {
        WaitForTheStore();
        WaitForLobby();
        Wait(1);
        Look("Home");
        Tap("ShopTab");
        Wait(1);
        // The button is there only while the shop is folded up.
        if (CanTap("MoreOffers")) Tap("MoreOffers");
        for (int page = 0; page < 4; ++page)
        {
            // Scrolls by setting the position, 1000 for each page: Shop1 is at 0 and Shop4 at
            // 3000.
            WaitFor("StoreTab/Content").SetAnchoredPosition({0, float(page) * 1000, 0});
            Wait(0.7);
            Look(fmt::format("Shop{}", page + 1));
        }
    });
}

TEST_F(Sights, Loading)
{
    Visit(200, []
    {
        using Theme = DynamicThemeHelper::Theme;
        WaitForPage();
        LoadingScreens& screens = *SwitchSceneManager::Instance().GetNode().GetBelow<LoadingScreens>(true);
        // The loading screens lie under the cover, which is normally active only during a change
        // of scene, so it is switched on by hand and stays on.
        SwitchSceneManager::Instance().GetNode().Find("Cover")->SetActive(true);
        for (const auto& [theme, to] : {std::pair(Theme::HardLevel, PageType::Play), std::pair(Theme::SuperHardLevel, PageType::Play),
                                        std::pair(Theme::ChallengeLevel, PageType::Play), std::pair(Theme::MiniGame, PageType::MiniGame),
                                        std::pair(Theme::Normal, PageType::Match3DLevel), std::pair(Theme::Normal, PageType::Level)})
        {
            DynamicThemeHelper::SetTheme(theme);
            // The first argument is true just for the last pair, the way back to the lobby.
            screens.ActivateLoadingPageRootByTheme(to == PageType::Level, to);
            Wait(0.5);
            Look(fmt::format("{}_{}", NameOf(theme), NameOf(to)));
        }
        for (const auto& data : LoadingData::NewImageUnlockLevel())
        {
            // The normal screen is the one left showing by the pairs above, so its pictures can be
            // changed in place.
            Find("NormalRoot")->Get<NormalLoadingPageRoot>()->ShowLoading(data.LoadingImageType);
            Wait(0.5);
            Look(NameOf(data.LoadingImageType));
        }
    });
}

TEST_F(Sights, Notices)
{
    Visit(5, []
    {
        WaitForLobby();
        MessageBoxAnim::Show("Thanks for join Survey!", 1000, 1);
        // The message goes away by itself, so it is caught after 0.4 seconds and then waited out,
        // lest it lie over the next sight.
        Wait(0.4);
        Look("Message");
        WaitUntilGone("MessageBoxAnim");
        ToastMessageAnim::ShowOnPopup(Localized("Vizud Azere event will return soon!"), nullptr, ToastMessageAnim::TextColor::Purple, 2);
        Wait(0.6);
        Look("Toast");
        WaitUntilGone("ToastMessageAnim");
        ::PopupUtility::Show<InputNamePopup>();
        WaitFor("InputNamePopup").GetBelow<InputField>()->SetValue("Biscuit Baker 42");
        Wait(0.6);
        Look("Name");
        ::PopupUtility::CloseAll();
        WaitUntilGone("InputNamePopup");
        {
            // The lock lives as long as this block; beyond it the screen is free for the notices.
            const Q7NModule::Core::ScreenMultiLock lock("Loading...");
            Wait(0.6);
            Look("Lock");
        }
        for (const char* key : {"STORE_IN_USE", "STORE_UNWRITABLE", "STORE_UNREADABLE", "STORE_DAMAGED"})
        {
            // The notices belong to troubles with the store that a test does not bring about, so
            // the template is filled in directly. Each is destroyed at once to make room for the
            // next.
            const Ref<Node> notice = Template::Named("StoreNotice")->Make(Scenes::Kept().Root());
            notice->Find("Screen/Panel/Desc")->Get<Text>()->SetKey(key);
            Wait(0.3);
            Look(key);
            notice->DestroyNow();
        }
    });
}

/// The popups that play by themselves and rest only for a moment.
TEST_F(Sights, Gains)
{
    Visit(30, []
    {
        WaitForLobby();
        const auto look = [](const char* name, RewardInfos rewards, GainPopupFlag flags)
        {
            // Started without being awaited, as the looks must happen while it plays.
            GainAnimateHelper::ShowWithoutGainOverlayPopup(std::move(rewards), GainWhere::Common, flags).Start();
            WaitFor("GainItemAnimatePopup");
            // The goods rest at 0.55 seconds and are on their way at 1.0. A change to the
            // animation's timing has to be followed here.
            Wait(0.55);
            Look(name);
            Wait(0.45);
            Look(fmt::format("{}Flying", name));
            WaitUntilGone("GainItemAnimatePopup");
        };
        look("Coins", {RewardInfo::Coin(500)}, GainPopupFlag::HasCurtain | GainPopupFlag::CoinWithRibbon);
        look("Items", {RewardInfo::Hammer(1), RewardInfo::Rainbow(2), RewardInfo::InfiniteBomb(30)}, GainPopupFlag::HasCurtain);
        // Seven goods at once, to see the popup at its fullest.
        look("Many",
             {RewardInfo::Coin(1500), RewardInfo::HeartInfinite(60), RewardInfo::Line(3), RewardInfo::Bomb(3), RewardInfo::Rainbow(3),
              RewardInfo::HoneyBrush(1), RewardInfo::MagicGlove(1)},
             GainPopupFlag::HasCurtain);
    });
}

TEST_F(Sights, Ribbons)
{
    Visit(30, []
    {
        EnterLevel(24);
        WaitForTurn();
        const auto look = [](const char* name)
        {
            // A ribbon leaves without a tap, so it is caught 0.7 seconds after it appears and the
            // next waits until it is gone.
            WaitFor(name);
            Wait(0.7);
            Look(name);
            WaitUntilGone(name);
        };
        ::PopupUtility::Show<ReadyRibbonPopup>(PageManager::CurrentPage().As<Custom::PlayPage>()->Controller());
        look("ReadyRibbonPopup");
        ::PopupUtility::Show<OutOfMoveRibbonPopup>(Custom::GameEndReason::TIME_BOMB);
        look("OutOfMoveRibbonPopup");
    });
}

TEST_F(Sights, Lessons)
{
    Visit(30, []
    {
        // The visitor has cleared 30 levels, beyond all seven below, so the lessons must be told
        // to show in spite of that.
        TutorialManager::showing = TutorialManager::Showing::Always;
        for (const int level : {1, 3, 7, 8, 11, 16, 23})
        {
            EnterLevel(level);
            // Some levels first offer the booster they teach. It has to be bought before the
            // lesson can begin, so the script waits for whichever comes first.
            WaitUntil([] { return IsShown("BoosterPurchasePopup") || TutorialManager::IsShowing(); });
            if (!TutorialManager::IsShowing()) Tap("BoosterPurchasePopup/Buy");
            WaitUntil(TutorialManager::IsShowing);
            const TutorialInfo* step = nullptr;
            for (int number = 1; TutorialManager::IsShowing(); ++number)
            {
                // A step is told from the one before by its pointer. The wait ends with a new step
                // or with the lesson, and in the latter case the pointer may be null, which leaves
                // the loop.
                WaitUntil([&] { return !TutorialManager::IsShowing() || TutorialPopup::GetCurrentTutorialInfo() != step; });
                step = TutorialPopup::GetCurrentTutorialInfo();
                if (!step) break;
                Wait(1.1);
                // The second step in level 7 is named 07_2.
                Look(fmt::format("{:02}_{}", level, number));
                // Each step goes on only by the act it asks for: a tap anywhere, a tap on the
                // booster's button if the hand points at no cell, or else the move that the hand
                // shows.
                if (step->continueTrigger == TutorialInfo::TutorialTrigger::CLICK_CONTINUE) Tap("TutorialPopup/Anywhere");
                else if (step->tutorialAnimInfo && !step->tutorialAnimInfo->cell)
                    Tap("Boosters/" + BoosterHelper::GetBoosterButton(step->tutorialAnimInfo->boosterType)->GetNode().Name());
                else DoAsTheHandShows();
            }
        }
    });
}

/// Nothing is sold in it so far, and without that it closes at once: here it borrows another bundle's goods.
TEST_F(Sights, AnniversaryBundle)
{
    Visit(30, []
    {
        WaitForLobby();
        // Made straight from the template, since the usual way would close it for want of goods.
        const Ref<Node> popup = Template::Named("AnniversaryBundlePopup")->Make(Scenes::Kept().Root());
        popup->Get<BundleContents>()->Show(BundleType::Christmas2023);
        Wait(0.5);
        Look("Popup");
    });
}

TEST_F(Sights, Consent)
{
    Visit(5, []
    {
        WaitForLobby();
        for (const auto& [name, type] : {std::pair("World", WindowType::ConsentWorld), std::pair("Europe", WindowType::ConsentEU),
                                         std::pair("Korea", WindowType::ConsentKR), std::pair("Ads", WindowType::TargetingAds)})
        {
            VQConsentBehaviour::ShowWindow(type);
            Wait(0.5);
            Look(name);
            // Finishing the consent closes the window, and two frames later the next can open.
            VQConsentHelper::FinishConsent();
            Step(2);
        }
        const Task<bool> deletion = AccountDeletionHelper::Show();
        Wait(0.5);
        Look("Deletion");
        // Both boxes are ticked before the button is tapped, as agreeing depends on them.
        Tap("Data/Tick");
        Tap("Subscriptions/Tick");
        Tap("AccountDeletionConsent/Agree");
        Wait(0.5);
        Look("DeletionConfirmed");
        // One step back leaves the confirmation and the other the popup below; the task ends only
        // after both.
        PressBack();
        PressBack();
        WaitUntil([&] { return deletion.IsDone(); });
        const Task<> failure = AccountDeletionHelper::ShowFailPopup({});
        Wait(0.5);
        Look("DeletionFailed");
        PressBack();
        // The last sight is left open, since the game ends with the script.
        const Task<bool> expired = SessionExpiredHelper::Show();
        Wait(0.5);
        Look("SessionExpired");
    });
}

TEST_F(Sights, Phone)
{
    // The country DE, given at the end of the call, is set by Visit before the game starts.
    Visit(25, []
    {
        WaitForTheStore();
        WaitForAVideo();
        WaitForLobby();
        const auto look = [](const char* name)
        {
            Wait(0.6);
            Look(name);
            // Closes the sheet by its refusing button, so nothing is bought, signed in or agreed
            // to.
            Tap("SheetNegative");
            WaitUntilGone("PhoneSheet");
        };
        // Taken back so that the terms are asked for again; a player who has reached the lobby has
        // agreed already.
        Vorteq::Platform::SetTOSAgreed(false);
        const Task<> terms = VQConsentHelper::BeginAsyncWithSystemAlert();
        Wait(0.6);
        Look("Terms");
        // The terms are accepted here, unlike the sheets that follow, because the game goes on
        // only with consent.
        Tap("SheetPositive");
        const Task<> form = VQConsentHelper::ShowOptOutAdsSettingAsync();
        look("AdsForm");
        Tap("ShopTab");
        Tap("BeginnerBundle/Buy");
        look("PaySheet");
        ::PopupUtility::CloseAll();
        Tap("Settings");
        Tap("SettingPopup/Support");
        Wait(0.6);
        Look("HelpDesk");
        PressBack();
        Tap("SettingPopup/SignIn");
        Tap("SaveYourProgressPopup/Facebook");
        look("Accounts");
        Phone::Get().OpenURL("https://sandbox.invalid/pages/terms");
        Wait(0.6);
        Look("WebPage");
        PressBack();
        ::PopupUtility::CloseAll();
        // Comes last, because the video covers everything and the script does not wait for its
        // end. The callback has nothing to do.
        AdManager::Instance()->ShowVideo("zone", [](auto) {});
        Wait(1);
        Look("Video");
    }, "DE");
}

}
