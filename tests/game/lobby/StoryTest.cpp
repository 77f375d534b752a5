/*
 * Tests the hero story book of the lobby: first the table of episodes, then the popups that list
 * and play them. The helpers find a card by the number written on it, so they need an open book
 * and a card in view. The popup tests set the player's progress with PrepareCleared before Play
 * runs the game, and reach the book from the lobby through OpenTheBook.
 */
#include "game/lobby/story/HeroStoryTabItem.h"
#include "game/lobby/story/ShowStoryPopup.h"
#include "game/ui/PopupUtility.h"
#include "tests/GameTest.h"

using namespace Engine;

namespace
{

class Story : public GameTest
{
protected:
    // Throws when no card has the number, so a test stops with the episode it missed.
    static Node& CardOf(int episode)
    {
        for (HeroStoryTabItem* card : WaitFor("HeroStoryPopup").GetAllBelow<HeroStoryTabItem>())
            if (card->GetNode().Find("Number/Text")->Get<Text>()->GetText() == std::to_string(episode)) return card->GetNode();
        throw std::runtime_error(fmt::format("episode {} is not in view", episode));
    }
    static bool IsLocked(int episode) { return CardOf(episode).Find("Locker")->IsActiveSelf(); }
    static std::string TitleOf(int episode) { return CardOf(episode).Find("Name/Text")->Get<Text>()->GetText(); }

    static void OpenTheBook()
    {
        WaitForLobby();
        Tap("HeroStoryIcon");
        WaitUntil([] { return CanTap("HeroStoryPopup/Close"); });
    }
};

TEST_F(Story, EachEpisodeOpensTwentyLevelsAfterTheLastAndHasItsPictures)
{
    using Table = HeroStoryDataContainer;
    ASSERT_EQ(Table::ItemCount(), 13);
    // The episode is the level / 20 + 1: 239 gives 11 + 1 = 12. Level -1 still has the first
    // episode, and 1000 would give 51 but stays at the last one, 13.
    for (const auto& [level, episode] : {std::pair(-1, 1), {19, 1}, {20, 2}, {239, 12}, {1000, 13}})
        EXPECT_EQ(Table::GetLastUnlockedInfoOn(level)->episodeNumber, episode) << level;
    EXPECT_FALSE(Table::GetInfoOrDefault(0));
    EXPECT_FALSE(Table::GetInfoOrDefault(14));
    EXPECT_EQ(Table::GetInfoOrDefault(7)->bgNameOnLock, "img_bg_007_lock_illustlist");
    for (const HeroStoryDrawInfo& info : Table::Instance()->storyInfos)
        EXPECT_TRUE(Sprite::Exists(info.bgNameOnLock) && Sprite::Exists(info.bgNameOnUnlock)) << info.episodeName;
}

TEST_F(Story, TheBookOpensAtTheLatestEpisodeAndOffersItsEndsWhileItIsScrolled)
{
    // 100 / 20 + 1 makes 6 the latest open episode; 7 waits for level 120.
    PrepareCleared(100);
    Play([]
    {
        OpenTheBook();
        EXPECT_NEAR(OnScreen(CardOf(6)).y, 640, 60);
        EXPECT_FALSE(IsLocked(6));
        EXPECT_TRUE(IsLocked(7));
        EXPECT_EQ(TitleOf(7), "New Hero");
        EXPECT_FALSE(IsShown("HeroStoryPopup/Top") || IsShown("HeroStoryPopup/Bottom"));

        for (int tap = 0; tap < 2; ++tap)
        {
            const Vector2 lock = OnScreen(*CardOf(7).Find("Locker"));
            Drag(lock, lock, 1);
            Wait(0.3);
        }
        // The second tap follows while the first message may still be up, and must not add another
        // one.
        EXPECT_EQ(CardOf(7).Find("Locker")->GetAllBelow<Text>().size(), 1u);
        EXPECT_EQ(TextOf("Locker/Message"), "Clear level 120 to unlock\nthis episode!");
        Shoot("lobby/story_locked");

        // The buttons to the ends were hidden until now; this short drag brings them up.
        Drag({360, 600}, {360, 660});
        Tap("HeroStoryPopup/Top");
        Wait(1);
        EXPECT_EQ(TextOf("HeroStoryTabLastItem/Number"), "14");
        EXPECT_FALSE(IsShown("HeroStoryPopup/Top"));
        EXPECT_TRUE(IsShown("HeroStoryPopup/Bottom"));
        Shoot("lobby/story_end");
        // Left alone, the remaining button has to go away again.
        Wait(1.5);
        EXPECT_FALSE(IsShown("HeroStoryPopup/Bottom"));

        Tap("HeroStoryPopup/Close");
        OpenTheBook();
        EXPECT_EQ(TitleOf(6), "Rainbow Jelly Jump");
    });
}

TEST_F(Story, TheOpeningPlaysToItsEndOrIsSkipped)
{
    PrepareCleared(5);
    Play([]
    {
        OpenTheBook();
        Tap("HeroStoryPopup/Play");
        Wait(1);
        Shoot("lobby/story_1");
        // The popup must outlive this press, since its Continue is awaited below. At the end the
        // same key closes it.
        PressBack();
        Wait(2.6);
        Shoot("lobby/story_2");
        EXPECT_FALSE(IsShown("ShowStoryPopup/Dialog"));
        WaitFor("ShowStoryPopup/Continue");
        Shoot("lobby/story_3");
        EXPECT_EQ(TextOf("Dialog/Second"), "Yes! We need to save\nthe baby marshmallows!");
        EXPECT_EQ(WaitFor("Dialog/Second/Box").Scale().x, -1);
        EXPECT_FALSE(IsShown("ShowStoryPopup/Skip"));
        PressBack();
        WaitUntilGone("ShowStoryPopup");

        // Skips once before the dialogue and once during it.
        for (const bool inDialogue : {false, true})
        {
            Tap("HeroStoryPopup/Play");
            if (inDialogue) WaitFor("ShowStoryPopup/Dialog");
            Tap("ShowStoryPopup/Skip");
            EXPECT_FALSE(IsShown("ShowStoryPopup/Continue"));
            Wait(0.5);
            EXPECT_FALSE(IsShown("ShowStoryPopup"));
        }
    });
}

}
