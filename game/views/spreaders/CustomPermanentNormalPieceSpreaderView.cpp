/*
 * Shows a hat whose stage follows the durability of its entity, through triggers named by number.
 * Hits raise the stage, and a hit that finds the spreader inactive at full durability closes every
 * machine on the board through CloseAll. The two flags stop further hit animations, and a check
 * each second sends a closed machine back to its lid if its animator has left that state.
 */
#include "game/views/spreaders/CustomPermanentNormalPieceSpreaderView.h"

#include "game/data/RegularEventInvoker.h"
#include "game/data/SimpleSound.h"
#include "game/levels/CurrentGameData.h"
#include "match3/model/IGameInitializer.h"
#include "match3/view/PlayGameView.h"

namespace Custom
{

REGISTER(CustomPermanentNormalPieceSpreaderView)

void CustomPermanentNormalPieceSpreaderView::OnEnabled()
{
    CustomEntityView::OnEnabled();
    RegularEventInvoker::Worker::DoEverySecond.Add(*this, &CustomPermanentNormalPieceSpreaderView::KeepClosed);
}

void CustomPermanentNormalPieceSpreaderView::OnDisabled()
{
    CustomEntityView::OnDisabled();
    // Takes back what OnEnabled added, so the event does not go on calling a view that is switched
    // off.
    RegularEventInvoker::Worker::RemoveEvent(*this);
}

void CustomPermanentNormalPieceSpreaderView::OnCreate(Ptr<Tile> tile, Entity& entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                                                      Ref<IEntityMoveStrategy> entityMoveStrategy)
{
    CustomEntityView::OnCreate(tile, entity, mode, visibleMaxLayer, std::move(entityMoveStrategy));
    isClose = isCloseThisMachine = false;
    animator->SetTrigger("01idle");
    const std::string sprite = fmt::format("block_{}", CustomColorIndex::ColorIndexToChar(entity.GetColor(), 'o'));
    for (const Weak<Image>& sweet : sweets) sweet->SetSprite(sprite);
}

Task<> CustomPermanentNormalPieceSpreaderView::OnHit(PlayGameView& view, Tile&, Entity&, HitType)
{
    // Once closed, a hit starts no stage. It only makes sure that the lid is on.
    if (isClose || isCloseThisMachine) co_return KeepClosed();
    const Ptr machine = TypedEntity();
    if (!machine)
    {
        Q7NLogger::LogError("(CustomPermanentNormalPieceSpreaderView.OnHit) Entity is not CustomPermanentNormalPieceSpreader piece");
        co_return;
    }
    // With a maximum of 3 and a durability of 1 this gives 2, so "02hit" plays. Zero means that
    // durability stands at its maximum, which leads on to "03hit" or to closing.
    const int hits = machine->DurabilityMax() - machine->Durability();
    if (hits != 0) co_return animator->SetTrigger(fmt::format("{:02}hit", std::clamp(hits, 1, 2)));
    if (!machine->IsActiveSpreader()) co_return CloseAll(view, false);
    SimpleSound::Play("Candymachine_match");
    animator->SetTrigger("03hit");
    // Keeps the hit's task open while the animation plays, and ends early if the view is given up.
    co_await Frame.Delay(0.55, WhileInUse());
}

void CustomPermanentNormalPieceSpreaderView::CloseAll(PlayGameView& view, bool isIdle)
{
    if (view.Controller()->Initializer().PlaysPartByPart()) return;
    bool hasClosed = false;
    for (View::EntityView* shown : view.GetEntityViews(EntityIndex::PERMANENT_NORMAL_PIECE_SPREADER))
    {
        auto* machine = dynamic_cast<CustomPermanentNormalPieceSpreaderView*>(shown);
        // Marks the machine and tells whether it was marked before. Those already closed are
        // skipped, so a repeated call triggers nothing and makes no sound.
        if (!machine || std::exchange(machine->isClose, true)) continue;
        machine->animator->SetTrigger("off");
        hasClosed = true;
    }
    if (hasClosed && !isIdle) SimpleSound::Play("CandyMachine_Close");
}

void CustomPermanentNormalPieceSpreaderView::KeepClosed()
{
    if (isClose && animator->State() != "off") animator->SetTrigger("off");
}

void CustomPermanentNormalPieceSpreaderView::OnRecoverPlay(IPlayGameController& controller)
{
    const Ptr machine = TypedEntity();
    // One stage above the hits taken: with a maximum of 3, a durability of 3 gives "01idle" and 1
    // gives "03idle".
    if (!isClose) animator->SetTrigger(fmt::format("{:02}idle", std::clamp(machine->DurabilityMax() - machine->Durability() + 1, 1, 3)));
    isCloseThisMachine = !machine->IsActiveSpreader();
    if (!isCloseThisMachine) return;
    // One inactive machine closes them all. When the others recover and call this too, they find
    // nothing left to close.
    if (auto* view = dynamic_cast<PlayGameView*>(controller.View().Get())) CloseAll(*view, true);
    else Q7NLogger::LogError("(CustomPermanentNormalPieceSpreaderView.CloseAll) view is null");
}

std::string CustomPermanentNormalPieceSpreaderView::GetDisplayText() const
{
    return "노말피스 뱉는 모자 / the hat throws pieces\nColor: " + CustomColorIndex::ColorIndexToString(GetEntity()->GetColor());
}

}
