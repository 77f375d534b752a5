/*
 * Plays levels to test the boosters: those aimed from the bar, those picked before a level and
 * spent on its board, and the character who charges up as pieces are destroyed. A test prepares a
 * save with a number of levels cleared, then runs a script inside Play that grants items, taps,
 * waits, and reads wallet, board and screen. The booster helpers are reached by static calls and
 * carry choices from the lobby into the level, which several tests rely on. Scripts mostly wait
 * for the turn before they aim, since no booster can be chosen while a move is shown.
 */
#include "engine/drawing/Camera.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/BoosterHelper.h"
#include "game/boosters/buttons/PlayBoosterHandler.h"
#include "game/boosters/characters/CharacterBoosterHandler.h"
#include "game/boosters/characters/CharacterBoosterHelper.h"
#include "game/flow/level_popups/FreeMovesHelper.h"
#include "game/levels/PlayerInfo.h"
#include "game/play/PlayPage.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/rules/pieces/SpecialPieces.h"
#include "tests/game/economy/Owning.h"
#include "tests/GameTest.h"

namespace Custom
{

/// With FILMS=1 the animations leave pictures too.
class BoostersInPlay : public GameTest
{
protected:
    // The cast is to a reference, so with another kind of scene as the handler it throws
    // std::bad_cast. Game() and TapTile() go through here and need a level on the screen too.
    static PlayPage& Page() { return dynamic_cast<PlayPage&>(*CurrentGameData::PlaySceneHandler); }
    static CustomPlayGameController& Game() { return *Page().Controller(); }
    // Takes board coordinates, not pixels: the tile's view gives the node, and the touch goes to
    // where that node is drawn. The result of GetTile is used unchecked, so x and y must name a
    // tile of the level.
    static void TapTile(int x, int y) { TapAt(OnScreen(Page().GameView().GetTileView(*Game().GetTile(x, y))->GetNode())); }
    // The steps run with or without FILMS, so a test has the same timing either way.
    // Film("Hammer", 6, 9) advances 6 * 9 = 54 steps and may leave boosters_Hammer_0 to
    // boosters_Hammer_5.
    static void Film(const std::string& name, int pictures, int every)
    {
        for (int i = 0; i < pictures; ++i)
        {
            Step(every);
            if (std::getenv("FILMS")) Shoot(fmt::format("boosters_{}_{}", name, i));
        }
    }
    // Reports destroyed pieces straight to the helper. The board is not touched, so a charge can
    // be set to an exact count without playing for it.
    static void Collect(ColorIndex color, int count)
    {
        for (int i = 0; i < count; ++i) CharacterBoosterHelper::OnDestroyEntity(*New<NormalPiece>(color));
    }
};

TEST_F(BoostersInPlay, EachIsAimedPaidAndCostsNoMove)
{
    PrepareCleared(24);
    Play([]
    {
        EnterLevel(12);
        const int moves = Game().AllowedMove();
        // The button's name in the bar, then the wallet's key for the same booster. The two
        // differ: the Brush button is paid for with honey_brush.
        const std::pair<const char*, const char*> boosters[] = {
            {"Hammer", "hammer"}, {"Brush", "honey_brush"}, {"Stick", "honey_stick"}, {"SugarBomb", "minibomb"}};
        for (const auto& [button, item] : boosters)
        {
            SCOPED_TRACE(button);
            // Two are needed: one is spent and the label must then read "1". With none in the
            // wallet the tap would lead to the purchase popup.
            Own(item, 2);
            WaitForTurn();
            Tap(fmt::format("Boosters/{}", button));
            EXPECT_TRUE(IsShown("Mask/Dark"));
            Film(fmt::format("{}_aimed", button), 1, 10);
            // Holding the piece by Ref keeps it valid after it has left the board, so the later
            // HasEntity compares with this very piece and not with one that fell into its place.
            const Ref<Entity> target(Game().GetTile(1, 3)->Piece());
            TapTile(1, 3);
            // The tap itself pays and takes the dark away, while the piece is still standing. It
            // goes only when the animation has hit, which is why the board is looked at again
            // after the film and the next turn.
            EXPECT_EQ(Wallet::GetItemCount(item), 1);
            EXPECT_FALSE(IsShown("Mask/Dark"));
            EXPECT_TRUE(Game().GetTile(1, 3)->HasEntity(*target)) << "before the hit";
            Film(button, 6, 9);
            WaitForTurn();
            EXPECT_FALSE(Game().GetTile(1, 3)->HasEntity(*target));
            EXPECT_EQ(TextOf(fmt::format("Boosters/{}/Count", button)), "1");
        }
        EXPECT_EQ(Game().AllowedMove(), moves);
    });
}

TEST_F(BoostersInPlay, NoneIsChosenWhileAMoveIsShown)
{
    PrepareCleared(11);
    Play([]
    {
        EnterLevel(12);
        WaitForTurn();
        Own("hammer", 1);
        MakeMove();
        // Makes sure that the touch below falls into the swap. On a board already at rest the
        // hammer could rightly be chosen and the test would prove nothing.
        ASSERT_TRUE(Game().IsBoardStateSwap());
        TapAt(OnScreen(*Find("Boosters/Hammer")));
        EXPECT_FALSE(BoosterHelper::SelectedPlayBooster());
    });
}

TEST_F(BoostersInPlay, OneCanBeAimedWhereNoPieceIs)
{
    PrepareCleared(170);
    Play([]
    {
        EnterLevel(171);
        WaitForTurn();
        Own("hammer", 1);
        // The case depends on the level's layout: tile (0, 0) must hold a ROLL_UP and no piece. If
        // the level is changed, this stops the test before it aims at an ordinary tile.
        ASSERT_TRUE(Game().GetTile(0, 0)->HasEntity(EntityIndex::ROLL_UP) && !Game().GetTile(0, 0)->Piece());
        const Tile* announced = nullptr;
        Page().OnUseBooster.Add([&announced](Tile& tile, const Ability&) { announced = &tile; });
        Tap("Boosters/Hammer");
        TapTile(0, 0);
        EXPECT_EQ(announced, Game().GetTile(0, 0));
        EXPECT_EQ(Wallet::GetItemCount("hammer"), 0);
    });
}

TEST_F(BoostersInPlay, TheBarExplainsSellsAndLetsGo)
{
    PrepareCleared(11);
    Play([]
    {
        EnterLevel(12);
        WaitForTurn();
        Own("hammer", 1);
        // Exactly the price of the brushes bought below: the purchase leaves 0 coins and 3 of
        // honey_brush.
        Own("coin", 2100);
        Shoot("boosters_bar");
        EXPECT_EQ(TextOf("Boosters/Glove/Locked"), "Lv23");
        Tap("Boosters/Glove");
        Film("locked", 1, 30);
        EXPECT_EQ(TextOf("Glove/Bubble/Text"), "Level 23");
        TapAt({10, 1000});

        Tap("Boosters/Hammer");
        // No brush is owned, so this opens the purchase popup. The hammer chosen just before stays
        // selected until the purchase is made, and only then does the choice pass to the brush,
        // with no second tap.
        Tap("Boosters/Brush");
        WaitFor("BoosterPurchasePopup");
        EXPECT_EQ(BoosterHelper::GetSelectedPlayBoosterType(), BoosterType::HAMMER);
        Film("purchase", 1, 40);
        // The coin bar opens the store on top. Once that is closed, the purchase popup must still
        // be there to buy from.
        Tap("BoosterPurchasePopup/CoinBar");
        Tap("StorePopup/Close");
        WaitUntilGone("StorePopup");
        Tap("BoosterPurchasePopup/Buy");
        WaitUntil([] { return BoosterHelper::GetSelectedPlayBoosterType() == BoosterType::HORIZONTAL; });
        EXPECT_EQ(Wallet::GetItemCount("coin"), 0);
        EXPECT_EQ(Wallet::GetItemCount("honey_brush"), 3);
        EXPECT_TRUE(BoosterHelper::GetBoosterButton(BoosterType::HORIZONTAL)->IsLifted());
        EXPECT_FALSE(BoosterHelper::GetBoosterButton(BoosterType::HAMMER)->IsLifted());

        WaitForTurn();
        // The first press opens the menu and lowers the button, the second closes it and lifts the
        // button again. The choice outlives both, so the tap on the brush that follows lets it go
        // instead of choosing it.
        PressBack();
        EXPECT_FALSE(BoosterHelper::GetBoosterButton(BoosterType::HORIZONTAL)->IsLifted()) << "it shines through the menu";
        PressBack();
        EXPECT_TRUE(BoosterHelper::GetBoosterButton(BoosterType::HORIZONTAL)->IsLifted());
        Tap("Boosters/Brush");
        EXPECT_FALSE(BoosterHelper::SelectedPlayBooster());
        Tap("Boosters/Hammer");
        TapAt({360, 1040}); // above the board
        Step(3);
        EXPECT_FALSE(IsShown("Mask/Dark"));
        EXPECT_EQ(Wallet::GetItemCount("hammer"), 1);

        Tap("Boosters/Hammer");
        Page().ReplayGame();
        EXPECT_FALSE(IsShown("Mask/Dark")) << "nothing is aimed at a level that begins anew";
        WaitForTurn();
    });
}

TEST_F(BoostersInPlay, ANewBoosterIsAnnouncedOnceAndFreeOnItsLevel)
{
    PrepareCleared(7);
    Play([]
    {
        PlayerInfo::AlwaysDisableTutorial = true;
        GoToLobby();
        Own("hammer", 1);
        SwitchSceneManager::SwitchPage<PlayPage>(PlayPageParam::OfLevel(8));
        // The new booster is announced in the purchase popup. Once this is answered,
        // GetUnlockedPlayBoosterOn(8) gives NONE, so the level has nothing more to announce.
        Tap("BoosterPurchasePopup/Buy");
        WaitForTurn();
        EXPECT_EQ(BoosterHelper::GetUnlockedPlayBoosterOn(8), BoosterType::NONE);
        Film("free", 1, 1);
        Tap("Boosters/Hammer");
        TapTile(3, 3);
        WaitFor("BoosterHammer");
        // The hammer is already flying, yet the one that was owned is still in the wallet: on
        // level 8 its use is free.
        EXPECT_EQ(Wallet::GetItemCount("hammer"), 1);
    });
}

TEST_F(BoostersInPlay, ReadyBoostersAreSpentOnlyWhereTheyArePlaced)
{
    PrepareCleared(11);
    Play([]
    {
        GoToLobby();
        Own("bomb", 2);
        Own("liner", 2);
        // The line piece is covered by unlimited time and the bomb is not. Both are placed, but
        // only the bomb is paid for: 2 becomes 1, while the liners stay at 2.
        BoosterHelper::AddInfiniteBoosterTime(BoosterType::LINE, 30);
        BoosterHelper::SelectReadyBooster(BoosterIndex::START_WITH_BOMB_PIECE);
        FreeMovesHelper::OnAfterVideo();
        SwitchSceneManager::SwitchPage<PlayPage>(PlayPageParam::OfLevel(12));
        WaitFor("AddMoveEffectBig");
        Film("moves", 2, 15);
        // Leaves while the added moves are still being shown, before the pieces are placed.
        // Payment belongs to the placing, so nothing is lost, and the choice and the two free
        // moves still hold for the next entry.
        Page().GoToLevelPageForce();
        Wait(5);
        EXPECT_EQ(Wallet::GetItemCount("bomb"), 2) << "he left before they came";

        EnterLevel(12);
        WaitUntil([]
        { return Game().GetEntityCount(EntityIndex::BOMB_PIECE) == 1 && Game().GetEntityCount(EntityIndex::LINE_PIECE) == 1; });
        EXPECT_EQ(Wallet::GetItemCount("bomb"), 1);
        EXPECT_EQ(Wallet::GetItemCount("liner"), 2);
        EXPECT_EQ(Game().AllowedMove(), Game().InitialAllowedMove() + 2);
        EXPECT_FALSE(FreeMovesHelper::CanAddMoves());
    });
}

TEST_F(BoostersInPlay, AnUnlimitedTimeThatEndsOnTheWayToTheLevelStillCounts)
{
    PrepareCleared(11);
    Play([]
    {
        GoToLobby();
        Own("liner", 2);
        BoosterHelper::AddInfiniteBoosterTime(BoosterType::LINE, 1);
        BoosterHelper::TrySelectInfiniteBooster(); // as the popup before the level does
        // Outlasts the unlimited time after the choice was made under it. The piece must still
        // come, and without taking a liner.
        Pass(TimeSpan::FromMinutes(2));
        EnterLevel(12);
        WaitUntil([] { return Game().GetEntityCount(EntityIndex::LINE_PIECE) == 1; });
        EXPECT_EQ(Wallet::GetItemCount("liner"), 2);
    });
}

TEST_F(BoostersInPlay, AChargedCharacterThrowsOnceAndDancesAtTheEnd)
{
    PrepareCleared(11);
    Play([]
    {
        GoToLobby();
        CharacterBoosterHelper::SelectBooster(CustomCharacterBoosterIndex::Blue);
        EnterLevel(12);
        WaitForTurn();
        const int goal = CharacterBoosterHelper::MaxMissionGoal();
        ASSERT_GE(goal, 27);
        // Red pieces don't charge the blue character. With a goal of 27, the 5 red ones count
        // nothing and 25 blue ones make the gauge read "25/27".
        Collect(CustomColorIndex::RED, 5);
        Collect(CustomColorIndex::BLUE, goal - 2);
        CharacterBoosterHelper::UpdateView();
        EXPECT_EQ(TextOf("Character/Gauge"), fmt::format("{}/{}", goal - 2, goal));
        Film("ready", 1, 45);

        // Four more go two past the goal. That only marks him as ready; the throw comes with the
        // next move, and it makes one bomb. The count then starts anew, so with a goal of 27 more
        // than 17 must remain.
        Collect(CustomColorIndex::BLUE, 4);
        EXPECT_TRUE(CharacterBoosterHelper::NeedCheck());
        MakeMove();
        WaitUntil([] { return WaitFor("MarshmallowBlue").Get<Animation>()->State() == "booster"; });
        Film("throw", 7, 14);
        WaitForTurn();
        EXPECT_EQ(CharacterBoosterHelper::CreatedBoosterCount(), 1);
        EXPECT_EQ(Game().GetEntityCount(EntityIndex::BOMB_PIECE), 1);
        EXPECT_GT(CharacterBoosterHelper::CurrentRemainedMissionCount(), goal - 10);

        PlayerInfo::WinStreakWithoutContinue = 4; // the fifth win in a row is a feast
        WinLevel();
        WaitFor("Character/MarshmallowYellow");
        Film("dance", 5, 30);
        WaitUntilGone("Character/MarshmallowYellow");
        EXPECT_FALSE(CharacterBoosterHelper::IsActivated());
    });
}

TEST_F(BoostersInPlay, TheHammerLightsUpAtTheEndAndTheHeroMourns)
{
    PrepareCleared(11);
    Play([]
    {
        EnterLevel(4); // three rockets to make
        WaitForTurn();
        Wait(1);
        // Goal and moves are set in the running level, so the edge is met without playing up to
        // it: with a goal of 2, three moves left show no ring and two do.
        dynamic_cast<MissionWithGoal<GoalParameter>&>(*Game().Missions().at(0)).SetGoal(2);
        Game().SetAllowedMove(3);
        EXPECT_FALSE(IsShown("Hammer/Ring"));
        Game().SetAllowedMove(2);
        EXPECT_TRUE(IsShown("Hammer/Ring"));
        LoseLevel();
        WaitUntil([] { return WaitFor("Character/MarshmallowRed").Get<Animation>()->State() == "fail"; });
        Film("fail", 1, 20);
    });
}

TEST_F(BoostersInPlay, TheMasterIsChargedBySpecialPieces)
{
    PrepareCleared(11);
    Play([]
    {
        EnterLevel(12);
        WaitForTurn();
        // The board stays that of level 12 and only the index is changed. As the level has already
        // begun, the character is then set up by hand: choice, setting, Initialize, and last the
        // view that shows him.
        CurrentGameData::LevelIndex() = 101;
        CharacterBoosterHelper::SelectBooster(CustomCharacterBoosterIndex::Rainbow);
        CharacterBoosterHelper::SetBoosterSetting(*CustomBoosterGlobalSetting::GetDefault(CustomCharacterBoosterIndex::Rainbow));
        CharacterBoosterHelper::Initialize(Game());
        CharacterBoosterHelper::SetView(*Ptr(Page().GetNode().GetBelow<CharacterBoosterHandler>()));
        // Fills the whole goal with bomb pieces, since this character is charged by special pieces
        // and not by a colour. The next move then makes him act once.
        for (int i = CharacterBoosterHelper::MaxMissionGoal(); i > 0; --i) CharacterBoosterHelper::OnDestroyEntity(*New<CustomBombPiece>());
        MakeMove();
        WaitFor("GlowTrail2");
        Film("master", 1, 15);
        EXPECT_EQ(CharacterBoosterHelper::CreatedBoosterCount(), 1);
    });
}

}
