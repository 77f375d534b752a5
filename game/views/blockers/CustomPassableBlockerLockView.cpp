/*
 * Draws locks that join with their neighbours into one shape, either with corner drawers or with a
 * single picture chosen by the joined sides. Draw picks the drawer and the hard look, and Redraw
 * looks at the neighbours and passes the result to that drawer. OnUpdateEntity repeats only the
 * Redraw step, so a shape can close up after a neighbour has gone without the cover being set
 * again.
 */
#include "engine/drawing/Opacity.h"
#include "game/data/Define.h"
#include "game/data/SimpleSound.h"
#include "game/rules/overlays/CustomPassableBlockerLock.h"
#include "game/views/blockers/BlockerView.h"
#include "game/views/pieces/CrashEffectHandler.h"
#include "game/views/pieces/EdgeDrawers.h"

namespace Custom
{

/// A wafer that reaches over to its neighbours: a picture for each choice of sides.
class PassableBlockerLockViewSpecialDrawer : public Component
{
    DESCRIBE(PassableBlockerLockViewSpecialDrawer, Component, mainSprite)

public:
    // Each side is a bit of its own, so a sum names one choice: Left and Right give 5, the picture
    // ending in "05". The range is 0, alone, to 15, joined all round; a changed value would need
    // the pictures renumbered.
    enum DrawFlag { None = 0, Left = 1, Down = 2, Right = 4, Up = 8 };

    static std::string GetSpriteName(int number) { return fmt::format("passable_blocker_lock_special_{:02}", number); }
    void Setup(int drawFlags) { mainSprite->SetSprite(GetSpriteName(drawFlags)); }

private:
    Weak<Image> mainSprite;
};

/// Ice cream, or the special kind, a wafer. The hard ones are under chocolate, which the first hit takes. All that touch are one shape.
class CustomPassableBlockerLockView : public BlockerViewOf<CustomPassableBlockerLock>
{
    DESCRIBE(CustomPassableBlockerLockView, BlockerView, cornerDrawerHolder, specialDrawer, animator)

public:
    bool HasAchieveAnimation() const override { return false; }
    // A lock that goes changes the outline of those beside it, so they need their update too.
    bool IsRequireAdjacentUpdateOnHit() const override { return true; }

    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        BlockerView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        if (!IsMission()) Redraw(tile);
    }

    Task<> OnHit(PlayGameView&, Tile&, Entity&, HitType) override
    {
        // isHardLevel dates from the last Draw and not from this hit: a lock drawn at 2 still
        // counts as hard with 1 left, and loses its cover here. At 0 the whole lock goes, so no
        // trigger is needed.
        if (isHardLevel && Durability() >= 1) animator->SetTrigger("off");
        if (IsSpecialType()) ShowEffect("crashCustomPassableBlocker");
        else CrashEffectHandler::Create("CrashPassableBlocker", Durability(), GetNode().Position());
        SimpleSound::Play(IsSpecialType() ? "wafer_hit" : "icecream_match");
        return Task<>::Done();
    }

    std::string GetDisplayText() const override
    {
        // Checked first, as the text below reads the durability.
        if (!TypedEntity())
        {
            Q7NLogger::Log("CustomPassableBlockerLockView.GetDisplayText : blocker is null");
            return BlockerView::GetDisplayText();
        }
        return fmt::format("아이스크림 ({})\nDurability: {}\n에디터에선 반투명임\nOnly the editor shows it half transparent.",
                           Durability() < 2 ? "일반" : "하드레벨", Durability());
    }

private:
    using Drawer = PassableBlockerLockViewSpecialDrawer;

    bool IsSpecialType() const { return TypedEntity()->Type() == CustomPassableBlockerLock::TYPE::Special; }

    void OnCreateInGame() override
    {
        ResetEntityView();
        ResetRenderers(SortingLayer::Game, "MaskSprite0");
    }

    // Number 0 is the wafer joined to nothing, as fits a lone icon.
    void DrawIcon() override { missionRenderer->SetSprite(IsSpecialType() ? Drawer::GetSpriteName(0) : "Passable_blocker_lock_m"); }

    void Draw(Ptr<Tile> tile, Layer) override
    {
        // Set before the trigger below, and kept for OnHit, which has to know how the lock was
        // drawn.
        isHardLevel = Durability() >= 2;
        cornerDrawerHolder->GetNode().SetActive(!IsSpecialType());
        specialDrawer->GetNode().SetActive(IsSpecialType());
        Redraw(tile);
        animator->SetTrigger(isHardLevel ? "idle" : "off");
        // Alpha is set in both cases, so a view used again does not stay at 0.7.
        entityRoot->Get<Opacity>()->SetAlpha(Define::IsTesting() && DrawMode() == Gildrake::DrawMode::EDITOR ? 0.7f : 1);
    }

    void Redraw(Ptr<Tile> tile)
    {
        if (!tile || IsPlacement())
        {
            Q7NLogger::Log("CustomPassableBlockerLockView.Redraw : tile is null or DrawMode is EDITOR_FOR_PLACEMENT");
            tile = nullptr; // so it stands alone
        }
        const AdjacentEntityInfo info = GildrakeCustomExtension::GetAdjacentEntityInfo(tile.Get(), [](const Tile& neighbour)
        {
            // Asks for PassableBlockerLock, without regard to Type(), so ice cream and wafer join
            // each other. One at durability 0 may still be on its tile but no longer counts, which
            // lets the neighbours close their edge.
            const auto* lock = neighbour.GetEntity<PassableBlockerLock>();
            return lock && lock->Durability() > 0;
        });
        // The corner drawers take the neighbours as they are; the wafer needs them as one number,
        // where a side that is not joined adds 0. Left and up make 1 + 8 = 9.
        if (!IsSpecialType()) cornerDrawerHolder->DrawOnBoard(info, false);
        else specialDrawer->Setup(info.left * Drawer::Left | info.down * Drawer::Down | info.right * Drawer::Right | info.up * Drawer::Up);
    }

    Weak<EntityViewCornerDrawerHolder> cornerDrawerHolder;
    Weak<Drawer> specialDrawer;
    Animator animator{"idle", "off"};
    bool isHardLevel = false;
};

REGISTER(PassableBlockerLockViewSpecialDrawer)
REGISTER(CustomPassableBlockerLockView)

}
