/*
 * Lists the lives waiting in HeartBox and lets the player take them one by one. Redraw copies the
 * box into lives, and the table builds pooled rows from that copy. A click on a row runs
 * TakeOutHeart, which takes the life from the box, starts its flight to the heart bar, and then
 * either closes the gap in the list or, once the hearts are full, the popup. The field flying
 * counts the lives still in the air: closing waits for them, and OnDidLeave settles those left
 * over.
 */
#include "game/economy/lives/FreeLivePopup.h"

#include "engine/core/Patience.h"
#include "engine/text/AsWritten.h"
#include "game/app/SwitchSceneManager.h"
#include "game/economy/lives/HeartPurchasePopup.h"
#include "game/lobby/LevelPage.h"
#include "game/lobby/Lobby.h"
#include "game/lobby/profile/UserProfileHelper.h"
#include "game/lobby/teams/BandMediator.h"
#include "game/Prelude.h"
#include "game/rewards/GainAnimateHelper.h"
#include "game/ui/EffectHandler.h"
#include "game/ui/MessageBoxAnim.h"
#include "platform/band/TeamDBController.h"
#include "platform/lives/HeartSystemHelper.h"
#include "ui_framework/input_locks/ScreenLock.h"
#include "ui_framework/pools/Pool.h"

using namespace Custom;
using Q7NModule::HeartSystem::HeartSystemHelper;
using Q7NModule::VQPool::Pool;
using UserProfile::UserProfileHelper, UserProfile::UserProfileInfo;

REGISTER(ReceivedHeartDrawer)
REGISTER(FreeLivePopup)

static RewardInfo OneLife() { return RewardInfo::HeartCount(1); }

/// A mate's own. Only the name is known of who has left the team: he has the picture of who never chose one.
static UserProfileInfo LookOf(const std::string& sender)
{
    // Mates are matched by user name, because the name is what the box keeps of a sender.
    for (const auto& [id, mate] : Q7NPlatform::Band::TeamDBController::Instance().TeamData().Members)
        if (mate.UserName == sender)
        {
            auto common = mate.Common;
            return UserProfileHelper::GetUserProfileInfo(&common);
        }
    return {.IconId = 0};
}

void ReceivedHeartDrawer::DrawReward(const ReceivedRewardInfo& info, std::function<void()> whenTaken)
{
    take = std::move(whenTaken);
    senderName->SetText(info.sender == HeartBox::FromTheGame ? Localized("FREE_LIVES_FROM_US") : AsWritten(info.sender));
    look->SetIcon(LookOf(info.sender));
}

void FreeLivePopup::OnWillEnter()
{
    // The table's callbacks have to be set before Redraw, whose RefreshAll needs them to build the
    // rows.
    table->OnGetTotalCellItemCount = [this] { return int(lives.size()); };
    table->OnGetCellItemSize = [](int) { return Vector2(540, 116); };
    table->OnGetCellItem = [this](int index) { return MakeRow(index); };
    table->OnReleaseCellItem = [](Node& row) { Pool::AbandonImmediate(row); };
    Redraw();
}

/// Whatever did not land counts all the same.
void FreeLivePopup::OnDidLeave()
{
    // Counting flying down to 0 also tells a FlyHeart that is still waiting to stop, so no life is
    // taken off the cached reward twice.
    for (; flying > 0; --flying) GainAnimateHelper::ReduceCachedReward(OneLife(), GainWhere::Common);
    table->ClearAllCells();
}

void FreeLivePopup::Redraw()
{
    lives = HeartBox::Lives();
    // Lives can lie in the box of a player without a team, and then the list is shown all the
    // same.
    const bool hasList = BandMediator::HasTeam() || !lives.empty();
    noTeamRoot->SetActive(!hasList);
    hasTeamRoot->SetActive(hasList);
    noHeartRoot->SetActive(lives.empty());
    heartCountText->SetText(Localized("FREE_LIVES_TOTAL", lives.size()));
    table->RefreshAll();
}

Ptr<Node> FreeLivePopup::MakeRow(int index)
{
    const Ptr<ReceivedHeartDrawer> row = Pool::GetItem<ReceivedHeartDrawer>(table->Content());
    if (!row) return nullptr;
    // HideOneAndMoveDrawers shrinks a taken row to nothing, and the pool may hand that same row
    // out again.
    row->GetNode().SetScale(1);
    // The index fits lives only as it is now, so the rows have to be refreshed whenever the list
    // is copied anew.
    row->DrawReward(lives.at(size_t(index)), [this, index] { TakeOutHeart(index).Start(); });
    return row->GetNode();
}

// ---- taking one

Task<> FreeLivePopup::TakeOutHeart(int index)
{
    if (!BandMediator::TakeOutHeartFromBox(lives.at(size_t(index))))
    {
        MessageBoxAnim::Show("FREE_LIVES_FULL", 1000, 1);
        co_return OnClickClose();
    }
    // Started before the row is hidden, since the flight begins at the position of that row's
    // icon.
    FlyHeart(index).Start();
    // Held until this coroutine ends, so that no other row is tapped while the rows move and the
    // indices are about to change.
    const Q7NModule::Core::ScreenLock lock;
    if (!HeartSystemHelper::IsFullHeart())
    {
        co_await HideOneAndMoveDrawers(index);
        // The popup may have gone during the animation, and then there is nothing left to redraw.
        // Until Redraw, lives still holds the taken entry, which keeps the indices in step with
        // the rows on screen.
        WhileInUse().ThrowIfCancelled();
        co_return Redraw();
    }
    co_await CloseAfterFlights();
    // With full hearts there is nothing left to buy either, so the purchase popup is closed too if
    // it is open.
    if (!PopupUtility::IsOpening<HeartPurchasePopup>()) co_return;
    Q7NLogger::Log("FreeLivePopup.TakeOutHeart Close HeartPurchasePopup");
    PopupUtility::Close<HeartPurchasePopup>();
}

/// Above the list, which hides what leaves it.
Task<> FreeLivePopup::FlyHeart(int index)
{
    constexpr float seconds = 0.6f;
    const Weak<IGainAnimatable> bar = GainDestinations::OnScreen().heart;
    const Vector3 start = table->GetListItem(index)->Get<ReceivedHeartDrawer>()->HeartIcon().Position();
    ++flying;
    const Weak<EffectHandler> heart = EffectHandler::CreateEffect("HeartWithTrail", GetNode(), start);
    // Without a bar on screen the heart stays where it started, but the life is still counted once
    // the time is up.
    co_await MoveTo(heart->GetNode(), bar ? bar->GetDestPos() : start, seconds).SetEase(EaseKind::InCirc).Ended();
    if (!heart || flying == 0) co_return; // the popup has closed, and the bar has its life
    heart->DestroyEffect();
    if (bar) Guard([&] { bar->OnArrived(); });
    --flying;
    GainAnimateHelper::ReduceCachedReward(OneLife(), GainWhere::Common);
}

Task<> FreeLivePopup::HideOneAndMoveDrawers(int index)
{
    constexpr float seconds = 0.15f;
    // The distance from one row to the next: 116 plus the table's spacing. Each row below moves up
    // by exactly this much to fill the gap.
    const float rowHeight = table->OnGetCellItemSize(index).y + table->Spacing().y;
    co_await ScaleTo(*table->GetListItem(index), 0, seconds).SetEase(EaseKind::InBack).Ended();
    Task<> moving = Task<>::Done();
    // Rows that the table has not built are skipped. If none lies below, moving stays a finished
    // task and the wait ends at once.
    for (int below = index + 1; below < int(lives.size()); ++below)
        if (const Ptr<Node> row = table->GetListItem(below))
            moving =
                MoveAnchoredTo(*row, Vector2(row->AnchoredPosition()) + Vector2(0, rowHeight), seconds).SetEase(EaseKind::OutSine).Ended();
    co_await moving; // the last one ends after the others
}

Task<> FreeLivePopup::CloseAfterFlights()
{
    // A flight takes 0.6 seconds, so this limit matters only when one gets stuck; the popup then
    // closes anyway and OnDidLeave settles the count.
    constexpr double longestFlight = 3;
    co_await AtMost(longestFlight, [this] { return flying == 0; }, WhileInUse());
    Close();
}

// ---- to the team

/// From a lost level or an event too: only to close there would lead nowhere. What the lobby shows by itself when it is entered comes
/// first.
Task<> FreeLivePopup::LeaveForTheLobby()
{
    if (SwitchSceneManager::IsInLobby())
    {
        PopupUtility::CloseAll();
        co_return co_await PopupUtility::WaitForPopupsToCloseAsync();
    }
    // Outside the lobby the page is switched, and both the loading and the lobby's own entry steps
    // have to end before the caller goes on.
    SwitchSceneManager::SwitchPage<LevelPage>(LevelPageParameters());
    co_await Frame.Until([] { return SwitchSceneManager::IsInLobby() && !SwitchSceneManager::OnLoading; });
    co_await Frame.Until([] { return Lobby::Instance->IsEnterProcessEnd(); }, Lobby::WhileEntered());
}

Task<> FreeLivePopup::OnClickRequest()
{
    co_await LeaveForTheLobby();
    // Tested after the wait, because the lobby may have been left again by then.
    if (Lobby::Instance) co_await Lobby::Instance->RequestHeart();
}

Task<> FreeLivePopup::OnClickJoinTeam()
{
    co_await LeaveForTheLobby();
    if (Lobby::Instance) Lobby::Instance->GoToTeamTab();
}

auto FreeLivePopup::Samples() const -> std::vector<Sample>
{
    return {Sample(), Sample({}, []
    {
        // Fills the box only when it is empty, so lives that are already there are not mixed with
        // samples.
        if (!HeartBox::Lives().empty()) return;
        for (const char* mate : {"Wilhelmina Butter", "Nougat", "Pip", "Anna Bell", HeartBox::FromTheGame, "Marzi", "Toffee 77"})
            HeartBox::AddHeartForce(mate);
    })};
}
