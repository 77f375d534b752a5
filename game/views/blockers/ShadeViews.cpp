/*
 * Draws layered shades on a tile in three kinds, with one shared flow for their subviews. Creation
 * prepares a subview and then redraws it, an update redraws it, and a hit shows the crash first
 * and redraws if any durability is left. Each kind fills in these steps with its own pictures,
 * sounds and effects. The berry kind also looks at the neighbouring tiles, so that touching shades
 * run into one another.
 */
#include "game/views/blockers/ShadeViews.h"

#include "engine/core/Random.h"
#include "game/data/SimpleSound.h"
#include "game/views/pieces/CrashEffectHandler.h"

namespace Custom
{

ThemedBlockerView::Theme CustomNormalShadeView::GetTheme() const
{
    return ByDisplayType(
        {{"SubViewNormalShade", "sugarGlass_01"}, {"SubViewSpecialShade", "SpecialShade_m"}, {"SubViewBlueBerryShade", "normal_shade2_m"}});
}

void CustomNormalShadeView::DrawIcon()
{
    ThemedBlockerView::DrawIcon();
    // The rim belongs to the sugar kind, and is switched off for the others in case the view
    // showed sugar before.
    rim->SetActive(GetEntity()->DisplayType() == 0);
}

std::string CustomNormalShadeView::GetDisplayText() const
{
    return fmt::format("설탕 레이어 {}\nDurability: {}{}", GetEntity()->DisplayType() != 0 ? "(스페셜)" : "", Durability(),
                       GetEntity()->DisplayType() != 0 ? "\nA special one" : "");
}

void ShadeSubView::OnCreate(Ptr<Tile> tile, Ptr<Entity> entity, Gildrake::DrawMode mode, Layer visibleMaxLayer,
                            Ptr<IEntityMoveStrategy> moveStrategy)
{
    // The base comes first, as the two steps below read the entity and the draw mode. Prepare sets
    // what holds for the whole use, and Redraw what changes with the durability.
    CustomEntitySubView::OnCreate(tile, entity, mode, visibleMaxLayer, moveStrategy);
    Prepare(tile);
    Redraw(tile);
}

void ShadeSubView::OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer)
{
    CustomEntitySubView::OnUpdateEntity(tile, entity, visibleMaxLayer);
    Redraw(tile);
}

Task<> ShadeSubView::OnHit(PlayGameView&, Tile& tile, Entity&, HitType)
{
    ShowCrash();
    // At 0 the last picture is left as it is, since there is no layer left to draw.
    if (Durability() >= 1) Redraw(tile);
    return Task<>::Done();
}

// ---- sugar

class NormalShadeView : public ShadeSubView
{
    DESCRIBE(NormalShadeView, ShadeSubView, normalRenderer)

    void Redraw(Ptr<Tile>) override { normalRenderer->SetSprite(fmt::format("sugarGlass_{:02}", std::clamp(Durability(), 1, 3))); }
    void ShowCrash() override
    {
        SimpleSound::Play("spiralsnow_destroy");
        // The durability is the one left after the hit, so the last hit asks for effect 0.
        CrashEffectHandler::Create("CrashNormalShade", std::clamp(Durability(), 0, 2), GetNode().Position());
    }

    Weak<Image> normalRenderer;
};

// ---- strawberry chocolate

class SpecialShadeView : public ShadeSubView
{
    DESCRIBE(SpecialShadeView, ShadeSubView, specialShade, specialShadeDur2)

    /// In play it wells up.
    void Prepare(Ptr<Tile> tile) override
    {
        specialShade->Initialize(tile, GetEntity()->Index());
        const bool isPlayed = DrawMode() == Gildrake::DrawMode::GAME;
        if (isPlayed) Q7NLogger::Log("SpecialShadeView.OnCreateInGame");
        for (Node* layer : {&specialShade->GetNode(), specialShadeDur2.IfAlive()})
        {
            // In play both layers grow from nothing to slightly over full size in half a second.
            // Elsewhere they stand at full size at once, which also clears a scale left from an
            // earlier use.
            layer->SetScale(isPlayed ? 0 : 1);
            if (isPlayed) ScaleTo(*layer, 1.03f, 0.5f).SetEase(EaseKind::OutBack);
        }
    }
    void Redraw(Ptr<Tile>) override
    {
        specialShade->Redraw();
        specialShadeDur2->SetActive(Durability() >= 2);
    }
    void ShowCrash() override
    {
        SimpleSound::Play("special_layer_hit");
        // Adding 1 gives the durability before the hit: with 1 left it is effect 02, with 0 left
        // effect 01.
        ShowEffect(fmt::format("CrashSpecialShade_{:02}", std::clamp(Durability() + 1, 1, 2)));
    }

    Weak<EntityViewExtender> specialShade;
    Weak<Node> specialShadeDur2;
};

// ---- blueberry jam

void BlueBerryShadeView::Prepare(Ptr<Tile>)
{
    SecondLayer().SetLocalPosition({}); // it may have gone while it was flowing in
    SecondLayer().SetScale(1);
    SetRandomTransform(blueBerryDeco1);
    SetRandomTransform(blueBerryDeco2);
}

void BlueBerryShadeView::SetRandomTransform(Ptr<Node> target)
{
    if (!Assertion::Check(bool(target), "(SetRandomTransform) target is null!")) return;
    const Vector3 way{float(Random::Range(-1, 1)), float(Random::Range(-1, 1)), 0};
    // Normalising keeps a diagonal from reaching further than a straight way, so the length drawn
    // is the real distance. For (-1, -1) and 20 the place is about (-14, -14).
    target->SetLocalPosition(way.Normalized() * float(Random::Range(11, 22)));
    target->SetAngle(float(Random::Range(0, 360)));
    target->SetScale(float(Random::Range(50, 100)) / 100);
}

void BlueBerryShadeView::Redraw(Ptr<Tile> tile)
{
    SecondLayer().SetActive(Durability() >= 2);
    // Placement has no board to join to, so this has to return before the tile is checked.
    if (DrawMode() == Gildrake::DrawMode::EDITOR_FOR_PLACEMENT)
    {
        blueBerryShade1->DrawOnPlacement();
        blueBerryShade2->DrawOnPlacement();
        return;
    }
    if (!Assertion::Check(bool(tile), "(Redraw) tile is null!")) return;

    const CustomNormalShade& own = *TypedEntity();
    const auto joined = [&](int leastDurability)
    {
        return GildrakeCustomExtension::GetAdjacentEntityInfo(tile.Get(), [&](const Tile& neighbour)
        {
            const auto* other = neighbour.GetEntity<CustomNormalShade>();
            // Shades of another kind do not join, nor does one that is being animated with one at
            // rest, as their edges would not meet.
            return other && other->DisplayType() == own.DisplayType() && other->IsAnimating == own.IsAnimating &&
                   other->Durability() >= leastDurability;
        });
    };
    // The lower layer joins any matching neighbour, the upper one just those that have a second
    // layer too. Beside a neighbour of durability 1, a shade of 2 runs on below but shows an edge
    // above.
    blueBerryShade1->DrawOnBoard(joined(0), false);
    if (Durability() >= 2) blueBerryShade2->DrawOnBoard(joined(2), true);
}

void BlueBerryShadeView::ShowCrash()
{
    SimpleSound::Play("blueberryjam_hit");
    ShowEffect(fmt::format("subBlueberryspreadHit{:02}", std::clamp(Durability() + 1, 1, 2)));
}

REGISTER(CustomNormalShadeView)
REGISTER(ShadeSubView)
REGISTER(NormalShadeView)
REGISTER(SpecialShadeView)
REGISTER(BlueBerryShadeView)

}
