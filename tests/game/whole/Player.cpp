/*
 * Plays the whole game as one simulated player who taps, drags, buys, watches videos and rests.
 * Live() loops over Act(), which looks at what is in front (system sheet, popup, board, mini game
 * or lobby) and does one thing about it, or returns false to wait. Before a tap that changes what
 * he owns, the expected goods are entered in the diary's ledger. Watch() runs after each frame,
 * lets the ledger audit the game and copies the diary into shared memory, so that it outlives the
 * process. Popups, board and lobby steer each other through fields such as needsCoins,
 * wantedBooster, inTheBasket and lastErrandLevel.
 */
#include "tests/game/whole/Player.h"

#include "engine/core/Calendar.h"
#include "engine/core/Log.h"
#include "engine/drawing/Camera.h"
#include "engine/drawing/Glyphs.h"
#include "engine/interface/InputField.h"
#include "foundation/logging/Q7NLogger.h"
#include "game/app/SwitchSceneManager.h"
#include "game/boosters/BoosterHelper.h"
#include "game/cloud_save/DataSyncMediator.h"
#include "game/economy/ads/RewardAdFailPopups.h"
#include "game/economy/ads/RewardAdHelper.h"
#include "game/economy/shop/bundle_views/BundlePopupBase.h"
#include "game/economy/shop/store/StoreItemCount.h"
#include "game/economy/shop/store/StoreSystem.h"
#include "game/events/common/SeasonEvent.h"
#include "game/events/marshmallow_cup/MarshmallowCup.h"
#include "game/flow/level_popups/ContinueManager.h"
#include "game/flow/level_popups/FreeMovesHelper.h"
#include "game/flow/tutorial/TutorialPopup.h"
#include "game/levels/CurrentGameData.h"
#include "game/levels/LevelEpisodeData.h"
#include "game/lobby/LevelPage.h"
#include "game/modes/minigame/MiniGamePage.h"
#include "game/play/PlayPage.h"
#include "game/rewards/RewardDrawer.h"
#include "game/rules/tactics/CustomTileExtension.h"
#include "game/ui/PopupUtility.h"
#include "match3/matching/IInteractionStrategy.h"
#include "match3/play/IInteraction.h"
#include "match3/play/MissionKinds.h"
#include "platform/account/TalvorHelper.h"
#include "platform/band/TeamDBController.h"
#include "platform/store/Wallet.h"
#include "sandbox/backend/Servers.h"
#include "sandbox/Command.h"
#include "sandbox/Database.h"
#include "sandbox/phone/Sheet.h"
#include "tools/levels/PlayerStrategies.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pages/PageManager.h"

#include <malloc.h>
#include <sys/mman.h>

#if __has_feature(address_sanitizer)
#include <sanitizer/allocator_interface.h>
#endif

using namespace Engine;

namespace
{

// The id is what the ledger counts, the name is what gets tapped. The timeId names the goods that
// make the booster unlimited for a time; it stays empty for boosters used during play.
struct BoosterButton
{
    BoosterType type;
    std::string_view id, name, timeId = {};
    int freeLevel = 0; // where it is taught
};
constexpr BoosterButton readyButtons[] = {{BoosterType::LINE, "liner", "ReadyPopup/Boosters/Line", "line_infinity"},
                                          {BoosterType::BOMB, "bomb", "ReadyPopup/Boosters/Bomb", "bomb_infinity"},
                                          {BoosterType::RAINBOW, "rainbow", "ReadyPopup/Boosters/Rainbow", "rainbow_infinity"}};
// The random picks in OnTurn() use dice() % 5, and those from readyButtons use dice() % 3, so a
// changed table needs its divisor changed too.
constexpr BoosterButton playButtons[] = {{BoosterType::HAMMER, "hammer", "Boosters/Hammer", {}, 8},
                                         {BoosterType::HORIZONTAL, "honey_brush", "Boosters/Brush", {}, 11},
                                         {BoosterType::VERTICAL, "honey_stick", "Boosters/Stick", {}, 17},
                                         {BoosterType::MINIBOMB, "minibomb", "Boosters/SugarBomb", {}, 19},
                                         {BoosterType::MAGICGLOVE, "magic_glove", "Boosters/Glove", {}, 23}};

bool IsChosen(const BoosterButton& button) { return BoosterHelper::IsReadyBoosterSelected(BoosterExtension::ToBoosterIndex(button.type)); }

// Needs a PlayPage in front, as nothing here tests for null. OnTurn() and UseBooster() run after
// IsPlayersTurn() has held.
Custom::CustomPlayGameController& TheBoard()
{
    return *Q7NModule::Thimbrel::PageManager::CurrentPage().As<Custom::PlayPage>()->Controller();
}

std::string WhatHoldsTheBoard()
{
    const auto board = Custom::CurrentGameData::PlayController();
    // Without a board, or before it has a state, there is nothing to tell, and asking for the
    // current state index would make no sense.
    if (!board || board->CurrentStates().empty()) return "";
    std::string text = fmt::format("\nThe board is in {}.", NameOf(board->GetCurrentStateIndex()));
    for (const Gildrake::Tile* tile : board->PlayingTiles())
        if (tile->IsLocked() || tile->IsLockedDrop())
            text += fmt::format(" ({}, {}) is locked: {}{}.", tile->X(), tile->Y(), tile->IsLockedDrop() ? "drop " : "",
                                tile->IsLocked() ? NameOf(tile->GetLockList().at(0)) : "");
    return text;
}

std::string WhatHoldsTheGame()
{
    using namespace Q7NModule::Core;
    std::string text;
    // The arguments are evaluated even when the condition is false, so callers must guard their
    // own null pointers, as the indicator lines below do.
    const auto say = [&](bool holds, const char* what, const auto&... with)
    {
        if (holds) text += "\n" + fmt::format(fmt::runtime(what), with...);
    };
    const Ptr<IndicatorWithMessage> single = ScreenLock::Indicator(), counted = ScreenMultiLock::Indicator();
    say(ScreenLock::IsLock(), "ScreenLock holds: '{}'.", single ? single->Text() : "");
    say(ScreenMultiLock::IsLock(), "{} ScreenMultiLock hold: '{}'.", ScreenMultiLock::LockCount(), counted ? counted->Text() : "");
    say(SwitchSceneManager::OnLoading, "A page is loading.");
    // This needs its own if: GetName() would be called on the popup before say() could look at its
    // condition.
    if (const auto popup = PopupUtility::CurrentPopup()) say(true, "{} is in front.", popup->GetName());
    say(LevelPage::Instance && !LevelPage::Instance->IsEnterProcessEnd(), "The lobby's entry steps have not ended.");
    return text + WhatHoldsTheBoard();
}

/// The number with which a text ends: "x3", "10 000", "Buy 1 spin <sprite=4> 500".
int NumberIn(std::string text)
{
    // Cuts everything up to the last tag, so that the 4 in "<sprite=4> 500" does not count.
    // Without a tag rfind gives npos, npos + 1 wraps to 0, and nothing is erased.
    text.erase(0, text.rfind('>') + 1);
    std::erase_if(text, [](unsigned char letter) { return !std::isdigit(letter); });
    // With the other characters gone "10 000" reads as 10000. A text without digits makes stoi
    // throw, which ends the life through the catch in Live().
    return std::stoi(text);
}

int MinutesIn(const std::string& text) // "1h30m", "2h", "45m"
{
    const size_t hour = text.find('h');
    if (hour == text.npos) return NumberIn(text);
    // "1h30m" gives 60 * 1 + 30 = 90 and "2h" gives 120. The test for a final m keeps NumberIn()
    // from a bare "h", on which it would throw.
    return 60 * NumberIn(text.substr(0, hour)) + (text.ends_with('m') ? NumberIn(text.substr(hour)) : 0);
}

Goods GoodsLabelled(std::string_view id, const Node& label)
{
    // The first text below the node counts as its label; a node without one throws. Goods from
    // FirstTime on are lengths of time, so their labels are read as minutes, the others as plain
    // counts.
    const std::string text = label.GetAllBelow<Text>().at(0)->GetText();
    return {id, Goods::IndexOf(id) >= Goods::FirstTime ? MinutesIn(text) : NumberIn(text)};
}

Goods RewardsShownIn(std::string_view name)
{
    // Goods of the same id add up, so a popup may show one reward in several places.
    Goods shown;
    for (const RewardDrawer* drawer : GameTest::WaitFor(name).GetAllBelow<RewardDrawer>())
        if (!drawer->GetNode().Parent()->Get<RewardDrawer>()) // else it is its parent's other look
            shown = shown + GoodsLabelled(drawer->GetRewardInfo().itemId, drawer->GetNode());
    return shown;
}

Goods WaresShownIn(std::string_view name)
{
    Goods shown;
    for (const StoreItemCount* ware : GameTest::WaitFor(name).GetAllBelow<StoreItemCount>())
        shown = shown + GoodsLabelled(ware->ItemID(), ware->GetNode());
    return shown;
}

/// Of the app store's orders.
int CountOrders(std::string_view state)
{
    const std::string orders = Sandbox::Command::Run({"orders"});
    int count = 0;
    // Resuming one character after each hit counts all occurrences. Callers pass the state with a
    // leading space, so that it matches at the start of a word.
    for (size_t at = orders.find(state); at != orders.npos; at = orders.find(state, at + 1)) ++count;
    return count;
}

/// Without what the servers have kept, and without the pages of letters, of which there is a fixed number.
size_t HeapInUse()
{
    Sandbox::Servers::ForgetRequests();
    // The cast comes first so that the product is computed in size_t and not in int. One byte is
    // counted for each pixel of a page.
    const size_t letters = size_t(GlyphPages::Count()) * GlyphPages::PageSize * GlyphPages::PageSize;
#if __has_feature(address_sanitizer)
    return __sanitizer_get_current_allocated_bytes() - letters;
#else
    // The uordblks field leaves out large blocks that malloc maps directly; hblkhd adds them.
    return mallinfo2().uordblks + mallinfo2().hblkhd - letters;
#endif
}

/// From the middle third of the levels to the last, by their medians: what is loaded differs from level to level. In the first, caches and
/// pools fill.
double GrowthPerLevel(const std::map<int, size_t>& heapByLevel)
{
    // The map is ordered by level, so the sizes come out in the order of play.
    std::vector<size_t> sizes;
    for (const auto& [level, size] : heapByLevel) sizes.push_back(size);
    const size_t third = sizes.size() / 3;
    // Fewer than three levels leave no thirds to compare, and would divide by zero below.
    if (third == 0) return 0;
    const auto medianOf = [&](size_t part)
    {
        // With 30 sizes a third is 10: part 1 is the last 10, part 2 the 10 before them. The
        // nth_element call reorders the sizes inside its own third, so the other median is not
        // disturbed.
        const std::span<size_t> levels = std::span(sizes).last(part * third).first(third);
        std::ranges::nth_element(levels, levels.begin() + ptrdiff_t(third / 2));
        return double(levels[third / 2]);
    };
    // The two medians stand one third apart, hence the division: 500 KB more over thirds of 10
    // levels is 50 KB per level.
    return (medianOf(1) - medianOf(2)) / double(third);
}

}

// MAP_SHARED keeps one copy for this process and those forked from it later, so that what one has
// written can be read by the other after its death. Whatever a Diary holds must therefore lie
// inside it: a pointer into one process's heap means nothing in another.
SharedDiary::SharedDiary() : pages(new(mmap(nullptr, sizeof(Pages), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0)) Pages{}) {}
// Unmaps without running a destructor of Pages.
SharedDiary::~SharedDiary() { munmap(pages, sizeof(Pages)); }

void SharedDiary::Write(const Diary& diary)
{
    // The copy goes to the page that is not valid, and then valid is flipped. A kill in the middle
    // of the copy leaves the other page whole: with valid at 0, diaries[1] is filled first, and
    // until the last line readers still get diaries[0]. The two lines must not change places.
    pages->diaries[1 - pages->valid] = diary;
    pages->valid = 1 - pages->valid;
}

// ---- a run

void Player::Live()
{
    // An unexpected error is noted as a test failure without throwing. Watch() finds it at the end
    // of the frame and ends the life there.
    const auto listen = [](LogLevel level, std::string_view text)
    {
        constexpr std::string_view expected[]{"Show() : admob is not loaded", // an expired video
                                              "isFirstRun is Wrong"}; // the first run was killed
        const auto isInText = [&](std::string_view each) { return text.find(each) != text.npos; };
        if (level >= LogLevel::Error && !std::ranges::any_of(expected, isInText)) ADD_FAILURE() << "the game logs: " << text;
    };
    Log::Sink = [listen](LogLevel level, std::string_view text) // and keeps no lines
    {
        listen(level, text);
        if (level == LogLevel::Warning || std::getenv("VERBOSE")) Log::ToStandardError(level, text);
    };
    Q7NPlatform::Diagnostics::Q7NLogger::OnSendAllowedLog.Add(listen); // also what the game keeps from the console
    // Event prizes are not announced by a tap of his, so the expectation is made when the game
    // says that it pays. It is optional, and rewards of the same id are summed.
    SeasonEvent::Paid.Add([this](const RewardInfos& rewards)
    {
        Goods prize;
        for (const RewardInfo& reward : rewards) prize = prize + Goods(reward.itemId, reward.count);
        Expect(Deal::EventPrize, prize, true);
    });
    // Only a signed-in player with two phones starts behind the cloud. Until the sync completes
    // Watch() does not audit, for the phone may still hold older goods than the ledger.
    isUpToDate = !lifetime.isOnTwoPhones || !diary.isSignedIn;
    DataSyncMediator::OnDataSyncCompleted.Add([this] { isUpToDate = true, caughtUpAt = Frame.Count; });
    diary.ledger.Open();
    AfterEachFrame([this] { Watch(); });
    try
    {
        while (!isClosing)
        {
            // Act() is asked on the first look and then on every eighth, which is looks 0, 8, 16
            // and so on, until it has done something. The count starts anew each round.
            int looks = 0;
            WaitUntil([&] { return looks++ % 8 == 0 && Act(); });
            Step(4);
        }
    }
    catch (const std::exception& failure)
    {
        // The watcher goes first, so that it cannot throw a second time while the failure is being
        // reported.
        AfterEachFrame({});
        Shoot("failed_Life");
        // The message adds where he was, what holds the game and what is still due; missed is the
        // last name that TryTap() could not tap.
        throw std::runtime_error(fmt::format("on day {}, at level {}: {}{}\nHe has {}. Due are:{}\nWhat he looked for last was {}.",
                                             diary.day + 1, Level(), failure.what(), WhatHoldsTheGame(), diary.ledger.Owned().ToString(),
                                             diary.ledger.ListOfDues(), missed));
    }
    AfterEachFrame({});
}

// The heartbeat of a life. It goes on during waits inside Act() too, so an exception from here can
// surface in any method that lets frames pass.
void Player::Watch()
{
    ++diary.frames;
    if (isUpToDate && Q7NPlatform::Store::Wallet::IsValid())
    {
        // Videos expire while the game is in the background.
        const bool isSorry = bool(PopupUtility::CurrentPopup().As<RewardAdFailSorryPopup>());
        // The popup stays in front for many frames. Testing both what is due and what has come
        // today keeps the amends from being entered again on each of them.
        if (isSorry && !diary.ledger.WasToday(Deal::Amends) && !diary.ledger.IsDue(Deal::Amends))
            diary.ledger.Expect(Deal::Amends, {"heart_infinity", 15});
        // The |= keeps a true that Expect() has set since the last frame.
        isDealing |= diary.ledger.Audit();
        // Done once in each life, at the first audit: the ledger learns how many orders the store
        // has taken, paid and confirmed together, including any whose goods had not been booked
        // when the last life ended.
        if (!std::exchange(hasAudited, true))
        {
            diary.ledger.OnStart(CountOrders(" paid") + CountOrders(" confirmed"));
            if (Level() == 1) Expect(Deal::LevelStart, {"heart", -1}, true); // a new game opens it by itself
        }
        // The amount of a win is not known beforehand; while it is due, the ledger is told the
        // count shown on the screen.
        if (diary.ledger.IsDue(Deal::WinCoins) && IsShown("Screen/Top/Coins"))
            diary.ledger.SawWinCoins(NumberIn(TextOf("Screen/Top/Coins")));
    }
    // Written before the checks below can throw, so that the diary of the last frame is kept as
    // well.
    shared.Write(diary);
    // EXPECT failures do not stop the code by themselves. This turns them into an exception on the
    // same frame, while the screen still shows the cause.
    if (HasFailure()) throw std::runtime_error("the life ends");
    constexpr int patience = 30'000; // frames
    const bool hasDealt = std::exchange(isDealing, false);
    // A frame with a deal sets the count to 0, each one without adds 1, and the frame that makes
    // it 30,001 ends the life. OnTurn() also clears it, since a move on the board is no deal.
    restlessFrames = hasDealt ? 0 : restlessFrames + 1;
    if (restlessFrames > patience) throw std::runtime_error("he taps and taps, and nothing comes of it");
    if (afterEachFrame) afterEachFrame(hasDealt);
}

// Must come before the tap that causes the deal. Otherwise the audit could find goods that nobody
// has announced.
void Player::Expect(Deal deal, const Goods& certain, bool isOptional)
{
    diary.ledger.Expect(deal, certain, isOptional);
    // Not left to the next Watch(): the process may be killed between the tap and the end of the
    // frame, and the next life must know what was under way.
    shared.Write(diary);
    isDealing = true;
}

// ---- the finger. Whatever answers with a bool tells whether he has done something.

bool Player::TryTap(std::string_view name)
{
    // The name is kept for the failure message of Live(). Callers often try several names in a
    // row, so a miss is normal here.
    if (!CanTap(name)) return missed = name, false;
    if (std::getenv("STORY")) fmt::print(stderr, "day {}, level {}, frame {}: {}\n", diary.day + 1, Level(), diary.frames, name);
    Tap(name);
    return true;
}

bool Player::TapFor(std::string_view name, Deal deal, const Goods& certain)
{
    // Tested before Expect(), or the ledger would wait for a deal whose button could not be
    // tapped.
    if (!CanTap(name)) return false;
    Expect(deal, certain);
    return TryTap(name);
}

/// With too few coins the tap leads to the shop.
bool Player::Pay(std::string_view name, int price, Deal deal, const Goods& goods)
{
    // With 1000 coins and a price of 900 the ledger expects the goods and 900 coins less. With 800
    // nothing is expected, and needsCoins stays set to make OnShop() buy something instead of
    // closing the shop.
    needsCoins = Own("coin") < price;
    return needsCoins ? TryTap(name) : TapFor(name, deal, goods - Goods("coin", price));
}

bool Player::WatchVideo(std::string_view name, std::function<void()> reward)
{
    if (RewardAdHelper::IsRewardAdDisabled() || !CanTap(name)) return false; // a grey button only says why
    // The reward is only stored here. OnSheet() calls it once the video is in front, so nothing is
    // expected when the tap does not lead to one.
    onVideoWatched = std::move(reward);
    return TryTap(name);
}

bool Player::Buy(std::string_view name, const Goods& goods)
{
    // Nothing is expected yet: OnSheet() enters the purchase with this basket when he confirms it
    // on the app store's sheet.
    inTheBasket = goods;
    return TryTap(name);
}

// The order follows what covers what: a sheet lies over the game, a popup over the page, and a
// lock or an unfinished sync forbids all taps below it. Returning false means that he waits and
// looks again.
bool Player::Act()
{
    if (Sandbox::Sheet::Front()) return OnSheet();
    if (SwitchSceneManager::SwitchSceneCount == 0 || Q7NModule::Core::IsScreenLocked()) return false;
    // After the sync he lets 60 more frames pass before he goes on, and CatchUp() answers the
    // popups of the cloud meanwhile.
    if (!isUpToDate || Frame.Count < caughtUpAt + 60) return CatchUp();
    if (const auto popup = PopupUtility::CurrentPopup()) return OnPopup(popup->GetName());
    if (IsPlayersTurn()) return OnTurn();
    if (SwitchSceneManager::ShownPage() == PageType::MiniGame || SwitchSceneManager::ShownPage() == PageType::MiniGame2)
        return OnMiniGame();
    if (LevelPage::Instance && LevelPage::Instance->IsEnterProcessEnd() && !SwitchSceneManager::OnLoading) return OnLobby();
    // Limited to odd levels, while the coins of the win are due. The throw of one in four varies
    // the moment of the skip.
    if (Level() % 2 == 0 || !diary.ledger.IsDue(Deal::WinCoins) || !IsShown("PlayPage/Skip") || !OneIn(4)) return false;
    // A drag that ends where it began works as a tap.
    Drag(Screen::Size() / 2, Screen::Size() / 2, 1); // every other bonus time he skips
    return true;
}

/// He takes what the cloud has, and on a new phone signs in first.
bool Player::CatchUp()
{
    for (const char* way : {"SyncInProgressPopup/UseServer", "SyncConfirmPopup/Confirm"})
        if (TryTap(way)) return true;
    // Up to date, or signed in and waiting for the sync: there is nothing to tap.
    if (isUpToDate || Q7NPlatform::Talvor::TalvorHelper::IsSocialLoggedIn()) return false;
    const auto popup = PopupUtility::CurrentPopup();
    if (!popup) return TryTap("TopBar/Settings");
    // Ways that lead to the sign-in come before those that close, or he would shut the popup that
    // he needs.
    for (const char* way : {"Facebook", "SignIn", "Egg1", "Confirm", "Ok", "Close", "Curtain"})
        if (TryTap(popup->GetName() + "/" + way)) return true;
    return false;
}

/// The terms, the consent form, an ad, the app store or the choice of an account.
bool Player::OnSheet()
{
    const Sandbox::Sheet& sheet = *Sandbox::Sheet::Front();
    // The basket was filled by Buy() or BuyAndLeave(). The purchase is entered with this tap, not
    // with the one in the shop.
    if (sheet.caption.starts_with("App store")) return TapFor("SheetPositive", Deal::Purchase, inTheBasket);
    // Sheets without a positive button offer choices instead, of which he takes the first.
    if (!sheet.caption.starts_with("Rewarded")) return TryTap("SheetPositive") || (sheet.positive.empty() && TryTap("SheetChoice0"));
    // The exchange empties the callback, so its expectations are entered once, though this method
    // is asked again until the goods have come.
    if (onVideoWatched) std::exchange(onVideoWatched, nullptr)();
    // What the video brings must be his before he closes it: nothing else would outlive a kill.
    constexpr Deal fromVideos[] = {Deal::LifeByVideo, Deal::BoosterByVideo, Deal::VideoSpin, Deal::FreeMoves};
    return std::ranges::none_of(fromVideos, [this](Deal deal) { return diary.ledger.IsDue(deal); }) && TryTap("SheetPositive");
}

// ---- popups

bool Player::OnPopup(const std::string& popup)
{
    // Popups with a method of their own come first, then whole families of them, and last a list
    // of button names that fits the rest. A branch that does not return falls through to that
    // list.
    if (popup == "ReadyPopup") return OnReady();
    if (popup == "MarshmallowCupReadyPopup") return OnCup();
    if (popup == "DailyEventMainPopup" || popup == "DailyEventReadyPopup") return OnShow(popup);
    if (popup == "SeasonPassBuyPopup") return OnPass();
    if (popup == "TutorialPopup") return OnLesson();
    if (popup == "ClearPopup") return OnCleared();
    if (popup == "ContinuePopup") return OnContinue();
    if (popup == "HeartPurchasePopup") return OnLives();
    if (popup == "BoosterPurchasePopup") return OnBoosterOffer();
    if (popup == "NewDailyRewardPopup") return OnEggs();
    if (popup == "DailySpinPopup") return OnWheel();
    if (popup == "StorePopup") return OnShop();
    if (popup == "PiggyBankPopup") return OnPiggyBank();
    if (popup == "SettingPopup") return OnSettings();
    if (popup == "ChallengeLevelReadyPopup") return TryTap("ChallengeLevelReadyPopup/Skip"); // he wants to get on
    if (popup == "DailyDiceQuestMainPopup" && NumberIn(TextOf("Throw/Count")) > 0) return ThrowDice();
    if (popup == "DailyDiceQuestQuitPopup") return TryTap(popup + "/Quit"); // for the dice of quests that are done
    // A tutorial may point at one of several things. When none of them takes the tap, he taps the
    // middle of the screen, so this branch always counts as done.
    if (popup == "UITutorialPopup")
        return ThrowDice() || TryTap("TeamTab") || TryTap("ChristmasEventIcon") || TryTap("ChristmasEventMainPopup/Info") ||
               (TapAt(Screen::Size() / 2), true);
    if (IsSociable() && OnCompany(popup)) return true;
    if (PopupUtility::CurrentPopup().As<BundlePopupBase>()) return OnBundle(popup);
    if (popup.starts_with("MiniGame")) return OnMiniGamePopup(PopupUtility::CurrentPopup()->GetNode().Name());
    if (popup == "FailPopup" && CanTap("FailPopup/Retry"))
    {
        // Counted behind CanTap(), so that looks at a popup that does not yet take taps add no
        // losses. The run of losses feeds HasBadDay() and ends in OnCleared().
        ++diary.losses, ++diary.lossesInARow;
        return TryTap(!Has(Deal::Refill) || OneIn(3) ? "FailPopup/Close" : "FailPopup/Retry");
    }
    // The number of videos watched on this play picks the moves that he must still have: a count
    // of 2 gives 3. OnTurn() checks them against the board and clears them with his next move.
    // More than three videos would make at() throw.
    if (popup == "VideoContinuePopup")
        diary.ledger.movesPaidFor = std::array{0, 2, 3, 5}.at(Custom::ContinueManager::ShowVideoCountOnThisPlay());
    if (popup == "VideoContinuePopup" && OneIn(2) && WatchVideo("VideoContinuePopup/Video", [] {})) return true;
    const auto getMoves = [this] { Expect(Deal::FreeMoves, {"extra_move", FreeMovesHelper::AddedMoveCount}); };
    if (popup == "FreeMovesAdvicePopup" && OneIn(2) && WatchVideo("FreeMovesAdvicePopup/Video", getMoves)) return true;
    if (popup == "FreeBoosterAdvicePopup" && WatchVideo("FreeBoosterAdvicePopup/Video", [this] { Expect(Deal::BoosterByVideo); }))
        return true;
    // He leaves the popup open until the ledger has seen the amends.
    if (popup == "RewardAdFailSorryPopup" && diary.ledger.IsDue(Deal::Amends)) return false;
    if (popup == "EpisodeClearPopup" && CanTap("EpisodeClearPopup/Claim")) diary.ledger.Saw(Deal::Chest, RewardsShownIn(popup));
    if (popup == "WelcomeBackPopup" && CanTap("WelcomeBackPopup/Claim")) EXPECT_EQ(TextOf("WelcomeBackPopup/Coins"), "1000");

    // The order matters where a popup has several of these: Claim stands before Close, so that he
    // does not leave a reward behind.
    for (const char* way :
         {"Facebook", "UseClient", "Confirm", "Claim", "Ok", "Go", "Later", "NoThanks", "Close", "Play", "Curtain", "Continue"})
        if (TryTap(popup + "/" + way)) return true;
    return false;
}

bool Player::ThrowDice()
{
    const char* const button = "DailyDiceQuestMainPopup/Throw";
    // The die is expected as optional, so a throw that costs none does not remain due.
    if (Own("die") > 0 && CanTap(button)) Expect(Deal::DieThrown, {"die", -1}, true);
    return TryTap(button);
}

/// He takes part in every race and rush, and looks for a team. They all want to know his name.
bool Player::OnCompany(const std::string& popup)
{
    if (popup == "InputNamePopup") return Find(popup)->GetBelow<InputField>()->SetValue("Wanderer"), TryTap("InputNamePopup/Ok");
    // OnLobby() opens this door when he views a team from the list. At other times the result is
    // false, and the popup is closed by the common list in OnPopup().
    if (popup == "TeamInfoPopup") return isAtTeamsDoor && TryTap("TeamInfoPopup/Join") && (isAtTeamsDoor = false, true);
    const std::string join = popup + "/Join";
    if ((popup != "MerrikRaceEnterPopup" && popup != "HeroRushJoinPopup") || !CanTap(join)) return false;
    if (popup == "MerrikRaceEnterPopup") Expect(Deal::EventPrize, {"heart_infinity", 60}, true);
    ++diary.contests;
    return TryTap(join);
}

/// He plays the magic show while he has cards.
bool Player::OnShow(const std::string& popup)
{
    if (!CanTap(popup + "/Close")) return false;
    // Close is his way out both without cards and when Play cannot be tapped. The card is charged
    // in the second popup, so the first one taps Play without expecting anything.
    if (Own("magic_card") == 0 || !CanTap(popup + "/Play")) return TryTap(popup + "/Close");
    return popup == "DailyEventMainPopup" ? TryTap(popup + "/Play") : TapFor(popup + "/Play", Deal::ShowStart, {"magic_card", -1});
}

/// Once in a while he buys it, and then takes what it has opened.
bool Player::OnPass()
{
    if (!CanTap("SeasonPassBuyPopup/Close")) return false;
    return SpendsMoney() && OneIn(2) ? Buy("SeasonPassBuyPopup/Buy", {"coin", 900}) : TryTap("SeasonPassBuyPopup/Close");
}

void Player::ExpectLevelStart()
{
    // During unlimited lives a start costs no heart.
    if (!diary.ledger.IsUnlimited("heart_infinity")) Expect(Deal::LevelStart, {"heart", -1});
}

/// With the boosters that he has chosen.
void Player::ExpectReadyStart()
{
    // Call it before whatever starts the level, which may be a video as well as the Play button. A
    // chosen booster is charged unless its unlimited time runs or he has none left.
    ExpectLevelStart();
    for (const BoosterButton& button : readyButtons)
        if (IsChosen(button) && !diary.ledger.IsUnlimited(button.timeId) && Own(button.id) > 0) Expect(Deal::BoosterUsed, {button.id, -1});
}

bool Player::OnReady()
{
    if (IsShown("ReadyPopup/Lesson")) return TryTap(readyButtons[dice() % 3].name);
    if (!CanTap("ReadyPopup/Play")) return TryTap("ReadyPopup/NewFriend");
    // An unlimited time or a new life that falls between the expectation and the start would
    // change the cost of the start. He waits until that has passed.
    if (diary.ledger.IsAboutToChange()) return Rest(TimeSpan::FromMinutes(2)), true;
    if (diary.ledger.IsDue(Deal::LifeByTime)) return false;
    // Back to the lobby when the day's levels are done, or when the lobby is loaded and he has not
    // yet run his errands there for this level.
    if (Own("level") >= lifetime.LevelsBy(diary.day) || (LevelPage::Instance && lastErrandLevel != Level()))
        return TryTap("ReadyPopup/Close");
    // Without a heart the tap starts no level, so no start is expected.
    if (Own("heart") == 0 && !diary.ledger.IsUnlimited("heart_infinity")) return TryTap("ReadyPopup/Play");

    // An owned booster is chosen half of the time; one that he lacks is tapped to buy it, the
    // first time readily and later one time in 20. Each look handles one booster at most, and
    // wantedBooster tells OnBoosterOffer() what is for sale.
    if (const BoosterButton& button = readyButtons[dice() % 3];
        Level() > 7 && !PlaysBadly() && !IsChosen(button) &&
        (Own(button.id) > 0 ? OneIn(2) : SpendsMoney() && (!Has(Deal::BoosterBought) || OneIn(20))))
        return wantedBooster = button.id, TryTap(button.name);

    // The start is expected inside the callbacks, because these videos also start the level. If
    // neither can be watched he simply plays.
    if (!WatchVideo("ReadyPopup/VideoBooster", [this] { ExpectReadyStart(), Expect(Deal::BoosterByVideo); }) &&
        !WatchVideo("ReadyPopup/VideoMoves",
                    [this] { ExpectReadyStart(), Expect(Deal::FreeMoves, {"extra_move", FreeMovesHelper::AddedMoveCount}); }))
        ExpectReadyStart(), TryTap("ReadyPopup/Play");
    return true;
}

/// Some levels of it, when the map has no more.
bool Player::PlaysTheCup() const { return Own("level") == LevelEpisodeData::MaxLevel() && Cup().NowPlaying() && Own("cup") < 5; }

bool Player::OnCup()
{
    const std::string popup = "MarshmallowCupReadyPopup";
    if (!CanTap(popup + "/Play")) return TryTap(popup + "/NewFriend");
    if (diary.ledger.IsAboutToChange()) return Rest(TimeSpan::FromMinutes(2)), true;
    if (diary.ledger.IsDue(Deal::LifeByTime)) return false;
    if (!PlaysTheCup()) return TryTap(popup + "/Close");
    // With neither a heart nor unlimited lives the tap does not start the level, so nothing is
    // expected.
    if (Own("heart") > 0 || diary.ledger.IsUnlimited("heart_infinity")) ExpectReadyStart();
    return TryTap(popup + "/Play");
}

bool Player::OnLesson()
{
    diary.ledger.movesAdded = 0; // it may take one
    const auto tapBooster = [this](const BoosterButton& button) { return TryTap(button.name); };
    // Stops at the first button that takes the tap. With a booster already selected the lesson
    // wants a target, which the lines below provide.
    if (BoosterHelper::GetSelectedPlayBoosterType() == BoosterType::NONE && std::ranges::any_of(playButtons, tapBooster)) return true;
    return TryTap("TutorialPopup/Anywhere") || (TutorialPopup::IsWaitingPlayerInput() && DoAsTheHandShows()) ||
           TryTap("TutorialPopup/Skip");
}

bool Player::OnCleared()
{
    if (!CanTap("ClearPopup/Next")) return false;
    WaitUntil([] { return Find("ClearPopup/Air")->Children().size() == 1; }); // all coins have landed
    EXPECT_EQ(NumberIn(TextOf("ClearPopup/Panel/Title")), Own("level"));
    // The win was expected without its amount; the popup supplies it.
    diary.ledger.Saw(Deal::WinCoins, {"coin", NumberIn(TextOf("ClearPopup/Panel/Coins"))});
    diary.lossesInARow = 0;
    if (Own("level") <= 3) ExpectLevelStart(); // the next one follows at once
    return TryTap("ClearPopup/Next");
}

/// He takes any video. Without one he pays about one time in three.
bool Player::OnContinue()
{
    if (!CanTap("ContinuePopup/Close")) return false;
    // OnTurn() sets the count to 0 with each move. If it is not 0 here, the level ended before he
    // could use what he had paid for.
    EXPECT_EQ(diary.ledger.movesPaidFor, 0) << "the moves that he has paid for are gone";
    if (HasBadDay()) return TryTap("ContinuePopup/Close");
    if (WatchVideo("ContinuePopup/Video", [this] { ++diary.videoContinues; })) return true;
    // He pays only with at least two losses for each continue so far: the first at once, the
    // second after 2 losses, the third after 4.
    if (!SpendsMoney() || diary.losses < 2 * diary.ledger.Count(Deal::Continue) || IsShown("ContinuePopup/Warning"))
        return TryTap("ContinuePopup/Close");

    const int price = NumberIn(TextOf("ContinuePopup/Ways/Coins/Price"));
    EXPECT_THAT(price, testing::AnyOf(900, 1900, 2900, 3900, 4900));
    return Pay("ContinuePopup/Ways/Coins", price, Deal::Continue);
}

/// He does what he has done least of: watch a video, pay or wait.
bool Player::OnLives()
{
    if (!CanTap("HeartPurchasePopup/Close")) return false;
    if (Own("heart") == 5 || diary.ledger.IsAboutToChange()) return TryTap("HeartPurchasePopup/Close");
    // On a tie std::min takes the first in the list. Counts of 1, 1 and 0 choose the refill.
    const Deal way = std::min({Deal::LifeByVideo, Deal::LifeByTime, Deal::Refill},
                              [this](Deal a, Deal b) { return diary.ledger.Count(a) < diary.ledger.Count(b); });
    if (way == Deal::LifeByVideo && WatchVideo("HeartPurchasePopup/Video", [this] { Expect(Deal::LifeByVideo); })) return true;
    EXPECT_EQ(NumberIn(TextOf("HeartPurchasePopup/Refill/Price")), 900);
    if (way == Deal::Refill) return Pay("HeartPurchasePopup/Refill", 900, Deal::Refill);
    // Reached when waiting is the choice, and also when a video was the choice but could not be
    // watched.
    TryTap("HeartPurchasePopup/Close");
    Rest(TimeSpan::FromMinutes(45));
    return true;
}

bool Player::OnBoosterOffer()
{
    if (!CanTap("BoosterPurchasePopup/Close")) return TryTap("BoosterPurchasePopup/Buy"); // the news of a booster, which gives nothing
    // The popup shows how many there are but not which, so the id comes from the tap that led
    // here.
    const Goods pack(wantedBooster, NumberIn(TextOf("BoosterPurchasePopup/Panel/Count")));
    return Pay("BoosterPurchasePopup/Buy", NumberIn(TextOf("BoosterPurchasePopup/Price")), Deal::BoosterBought, pack);
}

bool Player::OnEggs()
{
    const std::string egg = fmt::format("NewDailyRewardPopup/Egg{}", dice() % 3);
    if (!CanTap(egg)) return TryTap("NewDailyRewardPopup/Close");
    EXPECT_FALSE(diary.ledger.WasToday(Deal::Egg)) << "a second egg";
    // What is in the egg is not known until it opens, so the deal is expected first and its goods
    // are filled in by Saw().
    TapFor(egg, Deal::Egg);
    Wait(1.4); // it is open, and the others follow
    diary.ledger.Saw(Deal::Egg, RewardsShownIn(egg));
    return true;
}

/// The free spin, one for a video, and on some days one for coins.
bool Player::OnWheel()
{
    const Ledger& ledger = diary.ledger;
    const int spins = ledger.BonusSpinsToday();
    for (const std::string prize : {"DailySpinPopup/Prize", "DailySpinPopup/Jackpot"})
        if (CanTap(prize + "/Claim"))
        {
            // The popup does not tell which spin has won. No bonus spin today means the free one;
            // a spin for coins comes after the one for a video, so once there is one, the prize
            // belongs to it.
            ledger.Saw(spins == 0                        ? Deal::FreeSpin
                       : ledger.WasToday(Deal::CoinSpin) ? Deal::CoinSpin
                                                         : Deal::VideoSpin,
                       RewardsShownIn(prize));
            return TryTap(prize + "/Claim");
        }
    if (!CanTap("DailySpinPopup/Close")) return false;
    if (CanTap("Free/Spin"))
    {
        EXPECT_FALSE(ledger.WasToday(Deal::FreeSpin)) << "a second free spin";
        return TapFor("Free/Spin", Deal::FreeSpin);
    }
    // The video is offered for the first bonus spin of a day, so later ones are paid for.
    if (spins == 0 && WatchVideo("Bonus/Video", [this] { Expect(Deal::VideoSpin); })) return true;
    // The price is 500 for the first bonus spin, 600 for the second and 700 from the third on.
    const int price = 500 + 100 * std::min(spins, 2);
    EXPECT_EQ(NumberIn(TextOf("Bonus/Buy")), price);
    const bool feelsLucky = spins < 3 && (!Has(Deal::CoinSpin) || OneIn(4));
    return feelsLucky ? Pay("Bonus/Buy", price, Deal::CoinSpin) : TryTap("DailySpinPopup/Close");
}

bool Player::OnShop()
{
    if (!IsShown("StorePopup/List") || !CanTap("StorePopup/Close")) return false;
    // The wish is used up by reading it: he buys once and closes the shop on the next look.
    if (!std::exchange(needsCoins, false)) return TryTap("StorePopup/Close");
    std::vector<Node*> buttons = WithinReach();
    std::erase_if(buttons, [](const Node* button) // not for a fortune, after which nothing would be scarce
    { return button->Name() != "Buy" || NumberIn(button->GetBelow<Text>()->GetText()) > 2000; });
    // The maximum avoids a division by zero. If no button is left, at() throws and the life ends
    // with a report.
    const std::string card = "StorePopup/" + buttons.at(dice() % std::max<size_t>(buttons.size(), 1))->Parent()->Name();
    // Coin cards show a bare number, others list their wares; both are read before the purchase.
    return Buy(card + "/Buy", card.ends_with("Coin") ? Goods("coin", NumberIn(TextOf(card + "/Count"))) : WaresShownIn(card));
}

bool Player::OnBundle(const std::string& popup)
{
    if (!CanTap(popup + "/Buy")) return false;
    // The count moves on only if he spends money at all. He buys the 1st offer, the 13th, the 25th
    // and so on.
    return SpendsMoney() && diary.offersSeen++ % 12 == 0 ? Buy(popup + "/Buy", WaresShownIn(popup)) : TryTap(popup + "/Close");
}

bool Player::OnPiggyBank()
{
    if (!CanTap("PiggyBankPopup/Close")) return false;
    const std::string count = TextOf("PiggyBankPopup/Panel/Count");
    // "Full" has no digits for NumberIn(), so the ledger supplies the count.
    const int coins = count == "Full" ? Own("piggy_bank") : NumberIn(count);
    // Buying moves the savings over: with 2000 in the bank he expects 2000 coins more and an empty
    // bank.
    return coins >= 2000 && SpendsMoney() && OneIn(2) ? Buy("PiggyBankPopup/Buy", Goods("coin", coins) - Goods("piggy_bank", coins))
                                                      : TryTap("PiggyBankPopup/Close");
}

bool Player::OnSettings()
{
    // Noted before he taps anything, while the popup is in front. OnLobby() keeps sending him here
    // until this has turned true.
    diary.isSignedIn = IsShown("SettingPopup/SignOut");
    return TryTap("SettingPopup/SignIn") || TryTap("SettingPopup/Close");
}

// ---- the board

/// Now and then he makes the worst moves and gives up, several times in a row.
bool Player::HasBadDay() const { return Level() % 45 == 14 && diary.lossesInARow < (Level() < 50 ? 3 : 6); }

/// Also until he has paid for a continue, which a careful player may not need for a long time.
bool Player::PlaysBadly() const { return HasBadDay() || (Level() >= 21 && Level() % 3 == 0 && !Has(Deal::Continue)); }

bool Player::OnTurn()
{
    Custom::CustomPlayGameController& board = TheBoard();
    const Custom::LevelPlayMode mode = Custom::CurrentGameData::Kind().mode;
    if (mode == Custom::LevelPlayMode::Normal) EXPECT_EQ(Custom::CurrentGameData::LevelIndex(), Level());
    if (mode == Custom::LevelPlayMode::MarshmallowCup) diary.ledger.movesAdded = 0; // it takes some away
    // Both counts are lower bounds for the first turn after he has gained moves. They are cleared
    // with his move below.
    EXPECT_GE(board.AllowedMove(), diary.ledger.movesPaidFor) << "the moves that he has paid for are gone";
    EXPECT_GE(board.AllowedMove(), diary.ledger.movesAdded > 0 ? board.InitialAllowedMove() + diary.ledger.movesAdded : 0)
        << "the moves that were added are gone";
    // What was optional has had its chance by the time the board waits for him.
    diary.ledger.ForgetOptional();
    // With a booster in hand a drag would use it, so it needs a target before any ordinary move.
    if (BoosterHelper::GetSelectedPlayBoosterType() != BoosterType::NONE) return UseBooster();
    // A life that comes with time can be due during a whole level, so it does not hold up his
    // move.
    if (!diary.ledger.IsSettled() && !diary.ledger.IsDue(Deal::LifeByTime)) return false; // the start boosters are on their way
    if (const BoosterButton& button = playButtons[dice() % 5];
        !PlaysBadly() && Level() > button.freeLevel && OneIn(10) &&
        (Own(button.id) > 0 || (SpendsMoney() && (!Has(Deal::BoosterBought) || OneIn(30)))))
        return wantedBooster = button.id, TryTap(button.name);

    const auto eyes = New<CarefulScoreStrategy>();
    std::vector<std::pair<int, std::vector<Gildrake::Tile*>>> moves;
    // Negating the score lets the same search for the maximum find the worst move when he plays
    // badly.
    for (const Ref<Gildrake::IInteraction>& move : board.Initializer().InteractionStrategy().CreateInteractionInfos(board, std::nullopt))
        moves.emplace_back(eyes->GetScore(*move, board, nullptr).score * (PlaysBadly() ? -1 : 1), move->InputTiles());
    if (moves.empty()) return false;
    // The search returns the first of equal scores, so shuffling beforehand picks among them by
    // chance.
    std::ranges::shuffle(moves, dice);
    const auto tiles = std::ranges::max(moves, {}, &decltype(moves)::value_type::first).second;
    // Cleared and written before the drag. If the game were killed right after it, the next life
    // would otherwise demand moves that he has already used.
    diary.ledger.movesPaidFor = diary.ledger.movesAdded = 0;
    shared.Write(diary);
    Drag(OnScreen(*tiles.front()), OnScreen(*tiles.back()), 1);
    restlessFrames = 0;
    return true;
}

bool Player::UseBooster()
{
    Custom::CustomPlayGameController& board = TheBoard();
    // Relies on the selected type being in playButtons, since the result is not compared with the
    // end of the table.
    const BoosterButton& button = *std::ranges::find(playButtons, BoosterHelper::GetSelectedPlayBoosterType(), &BoosterButton::type);
    const auto tiles = board.PlayingTiles();
    // One random tile is aimed at; the glove gets a second one next to it. With a single tile the
    // drag below begins and ends at the same place.
    std::vector<Gildrake::Tile*> aim{tiles[dice() % tiles.size()]};
    if (button.type == BoosterType::MAGICGLOVE)
        if (const auto neighbours = aim[0]->AdjacentTiles(); !neighbours.empty()) aim.push_back(neighbours[dice() % neighbours.size()]);
    // For an unsuitable target he does nothing, and the next look throws the dice for another.
    if (!Custom::CustomTileExtension::CanUseBooster(aim[0]) || !board.CanUseAbility(*BoosterHelper::SelectedPlayBoosterAbility(), aim))
        return false;
    // At the level that teaches a booster its use is free.
    if (Level() != button.freeLevel) Expect(Deal::BoosterUsed, {button.id, -1});
    Drag(OnScreen(*aim.front()), OnScreen(*aim.back()), 1);
    return true;
}

bool Player::OnMiniGamePopup(const std::string& popup)
{
    if (CanTap(popup + "/Skip"))
    {
        // The bool serves as an index: 0 for the first mini game, 1 for the second.
        ++diary.miniGames[popup.starts_with("MiniGame2")];
        // Optional, because he may lose and get nothing.
        Expect(Deal::MiniGameWin, {"coin", 100}, true);
        return TryTap(popup + "/Play");
    }
    if (CanTap(popup + "/Retry")) return TryTap(popup + (OneIn(3) ? "/Leave" : "/Retry"));
    return TryTap(popup + "/Go") || TryTap(popup + "/Claim");
}

/// Each move takes as many as it can of what is wanted.
bool Player::OnMiniGame()
{
    const MiniGamePage& page = *Q7NModule::Thimbrel::PageManager::CurrentPage().As<MiniGamePage>();
    const Ptr<MiniGameController> board = page.Controller();
    if (!board || !page.GameView().IsInitialized() || page.IsGameEnd()) return false;
    if (board->GetCurrentStateIndex() != Gildrake::GameStateIndex::READY) return false;
    const auto isWanted = [&board](const Gildrake::Tile* tile)
    {
        // A tile counts if its piece serves a mission that still needs some. Missions of other
        // kinds fail the cast and count for nothing.
        return tile && tile->Piece() &&
               std::ranges::any_of(board->Missions(), [&](const Ref<Gildrake::Mission>& each)
        {
            const auto* goal = dynamic_cast<const Gildrake::DestroyEntityMission*>(each.Get());
            return goal && goal->GetRemainCount(*board) > 0 && goal->IsValid(tile, *tile->Piece());
        });
    };
    Ref<Gildrake::IInteraction> best;
    // Starting at -1 lets a move without any wanted tile win when there is no better one, so he is
    // not stuck.
    long most = -1;
    for (const auto& move :
         board->Initializer().InteractionStrategy().CreateInteractionInfos(*board, board->CreateCurrentCameraBoardArea()))
        if (const long count = std::ranges::count_if(move->TargetTiles(), isWanted); count > most) most = count, best = move;
    if (!best) return false;
    const auto onScreen = [&page](const Gildrake::Tile& tile)
    { return Camera::Main()->WorldToScreen(page.GameView().GetTileView(tile)->GetNode().Position()); };
    const std::vector<Gildrake::Tile*> tiles = best->InputTiles();
    Drag(onScreen(*tiles.front()), onScreen(*tiles.back()), 1);
    return true;
}

// ---- the lobby

bool Player::OnLobby()
{
    // The first errand that applies wins, and the next look starts again from the top. The level
    // is started only when nothing else is left to do.
    const Ledger& ledger = diary.ledger;
    diary.hasTeam = Q7NPlatform::Band::TeamDBController::Instance().HasTeam();
    // One attempt per level: lastTeamLevel is set when he views a team, whether or not he gets in.
    const bool wantsTeam = IsSociable() && !diary.hasTeam && lastTeamLevel != Level();
    if (wantsTeam && LevelPage::Instance->CurrentTabType() == CustomTabType::Team)
        return TryTap("Band_TeamListItem/View") && (lastTeamLevel = Level(), isAtTeamsDoor = true);
    if (LevelPage::Instance->CurrentTabType() != CustomTabType::Home) return TryTap("HomeTab");
    // Nothing may be due here, as the checks below compare the screen with the ledger.
    if (!CanTap("TopBar/Settings") || !ledger.IsSettled()) return false;
    CheckTheBooks();
    // The purchase made by BuyAndLeave() is booked by now. The basket is handed on as what the
    // cloud has not heard of.
    if (isLeaving) return TakeUpTheOtherPhone(inTheBasket), true;
    // Measured at the same settled place each time, so that levels can be compared. A later visit
    // at the same level replaces the earlier value.
    heapByLevel[Level()] = HeapInUse();
    if (std::getenv("STORY")) fmt::print(stderr, "    Heap: {} KB at level {}\n", heapByLevel[Level()] / 1024, Level());

    if (Own("level") >= 19 && !ledger.WasToday(Deal::FreeSpin)) return TryTap("DailySpinIcon");
    if (Own("level") >= (lifetime.isOnTwoPhones ? 4 : 12) && !diary.isSignedIn) return TryTap("TopBar/Settings");
    if (Own("magic_card") > 0 && lastShowLevel != Level() && CanTap("DailyEventIcon"))
        return lastShowLevel = Level(), TryTap("DailyEventIcon");
    if (wantsTeam) return TryTap("TeamTab");
    const bool wantsLives = Own("heart") < 5 && !ledger.IsUnlimited("heart_infinity") && !ledger.IsAboutToChange();
    // He looks for lives until he has tried all three ways to get them at least once.
    if (wantsLives && !(Has(Deal::LifeByVideo) && Has(Deal::LifeByTime) && Has(Deal::Refill))) return TryTap("TopBar/HeartBar");
    if (Own("level") >= lifetime.LevelsBy(diary.day) && !PlaysTheCup()) return Sleep(), true;
    // The exchange marks the errands of this level as done even if the coin toss skips them.
    // OnReady() relies on this and sends him back here while the mark is old.
    if (const int last = std::exchange(lastErrandLevel, Level()); last != Level() && OneIn(2))
    {
        if (lifetime.isOnTwoPhones && last > 0)
        {
            diary.backAt = Calendar::TrueUtcNow() + TimeSpan::FromMinutes(25);
            // He does this readily until it has happened four times, then about one time in
            // twelve.
            if (diary.isSignedIn && (diary.ledger.Count(Deal::LeftOnAPhone) < 4 || OneIn(12))) return BuyAndLeave(), true;
            return TakeUpTheOtherPhone(), true;
        }
        if (Level() > 30) return Rest(TimeSpan::FromMinutes(25)), true;
    }
    return TryTap("Start/Play");
}

void Player::CheckTheBooks()
{
    diary.ledger.ForgetOptional();
    EXPECT_EQ(diary.ledger.movesPaidFor, 0) << "the level that he has paid for is gone";
    // Waits instead of comparing once, because the counter on the screen may still be running.
    WaitUntil([this] { return NumberIn(TextOf("TopBar/CoinBar")) == Own("coin"); });
    // The number of hearts is not compared during unlimited lives, nor when one may arrive at this
    // moment.
    if (!diary.ledger.IsUnlimited("heart_infinity") && !diary.ledger.IsAboutToChange())
        WaitUntil([this] { return NumberIn(TextOf("TopBar/HeartBar/Count")) == Own("heart"); });
    // Every paid order must end as confirmed, and there must be as many of these as purchases in
    // the ledger.
    WaitUntil([] { return CountOrders(" paid") == 0; });
    EXPECT_EQ(CountOrders(" confirmed"), diary.ledger.Count(Deal::Purchase));
}

void Player::Rest(TimeSpan span)
{
    diary.backAt = Calendar::TrueUtcNow() + span;
    // Saved before the time passes, so that a life cut short during the rest still leaves the hour
    // of his return.
    shared.Write(diary);
    Pass(span);
    Step(70); // until the countdowns on the buttons know
}

/// As if he had looked at the other phone meanwhile: the cloud takes no more uploads from this one.
void Player::BuyAndLeave()
{
    Sandbox::Database::Run("UPDATE cloud_saves SET device = 'other'");
    inTheBasket = Goods("coin", 1000);
    // He does not leave yet. OnSheet() confirms the purchase, the ledger books it, and then
    // OnLobby() sees this flag.
    isLeaving = true;
    StoreSystem::BuyItem("coin1000", {.where = "life"}).Start(); // its card may not be in sight
}

void Player::TakeUpTheOtherPhone(const Goods& unheardOf)
{
    if (lifetime.isOnTwoPhones && diary.isSignedIn)
    {
        ++diary.phonesTakenUp;
        // The ledger goes over to what the cloud knows, which lacks the goods passed here.
        diary.ledger.TakeUpTheOtherPhone(unheardOf);
        // From here on this phone and the ledger differ, so Watch() must stop auditing for the
        // rest of this life.
        isUpToDate = false;
    }
    isClosing = true;
    shared.Write(diary);
}

/// Until the break he closes the game each night. After it he leaves it in the background, for one long run.
void Player::Sleep()
{
    EXPECT_TRUE(Own("level") < 8 || diary.ledger.WasToday(Deal::Egg)) << "no egg today";
    diary.isOver = Own("level") == lifetime.levels;
    diary.heapGrowthPerLevel = GrowthPerLevel(heapByLevel);
    // Decided before the day is changed below; after the jump over the break the last condition
    // would be false.
    isClosing = diary.isOver || lifetime.isOnTwoPhones || diary.day <= lifetime.LastDayBeforeTheBreak();
    if (diary.day == lifetime.LastDayBeforeTheBreak())
    {
        diary.day += Lifetime::DaysAway;
        Goods gift = Goods("coin", 1000) + Goods("extra_move", 5);
        // The gift holds 60 minutes of each kind of goods that is measured in time. It is expected
        // now, though it is paid in the next life, to which the saved diary carries it.
        for (const std::string_view id : std::span(Goods::Ids).subspan(Goods::FirstTime)) gift = gift + Goods(id, 60);
        diary.ledger.Expect(Deal::WelcomeBack, gift);
    }
    // The day goes up first: from day 3 he comes back four days after the start. After the break
    // the days away have already been added.
    if (!diary.isOver) diary.backAt = Ground::StartTime().AddDays(++diary.day);
    if (isClosing) return TakeUpTheOtherPhone();
    shared.Write(diary);
    // The game stays open here, and the clock is moved on to the next morning in the same process.
    Pass(diary.backAt - Calendar::TrueUtcNow());
    Wait(2); // the game notices the new day within a second
}
