/*
 * Covers a rectangle of tiles with pooled sheets of tinted paper and puts a jar with a count in
 * the middle. SetSize() gives back the old sheets and lays new ones, with pictures chosen by the
 * edges that each tile touches; Redraw() renews just the jar and the numbers. The sheets are kept
 * in tileRenderers, which OnDestroyEntity() fades and AbandonAllTile() empties. They go back to
 * the pool with colour, place and order reset, because the next user relies on that.
 */
#include "engine/drawing/Fades.h"
#include "engine/text/Text.h"
#include "game/data/SimpleSound.h"
#include "game/levels/Trophies.h"
#include "game/rules/board/BoardViewRoles.h"
#include "game/rules/definition/CustomColorIndex.h"
#include "game/rules/overlays/CustomCollectColorLock.h"
#include "game/ui/EffectHandler.h"
#include "game/views/blockers/StackedView.h"
#include "match3/play/IPlayGameView.h"
#include "ui_framework/pools/Pool.h"

namespace Custom
{

/// One tile of a colour lock's paper, or the light on it.
class DynamicColorLockRenderer : public Q7NModule::VQPool::Recycler
{
    DESCRIBE(DynamicColorLockRenderer, Q7NModule::VQPool::Recycler, spriteRenderer)

public:
    /// The offsets count in tiles.
    static Ptr<DynamicColorLockRenderer> Create(std::string_view spriteName, Node& parent, int offsetX, int offsetY)
    {
        const auto made = Q7NModule::VQPool::Pool::GetItem<DynamicColorLockRenderer>("DynamicColorLockRenderer", parent);
        if (!Assertion::Check(bool(made), "(Create) ret is null!")) return nullptr;
        made->spriteRenderer->SetSprite(spriteName);
        made->GetNode().SetLayer(parent.Layer());
        made->GetNode().SetScale(1);
        // The unit is half a tile, so offsets are doubled: (2, 1) becomes four halves across and
        // two up, which is two tiles by one.
        made->GetNode().SetLocalPosition(CustomEntityView::GetHalfTileSize() * Vector2(float(2 * offsetX), float(2 * offsetY)));
        return made;
    }

    /// In the editor, what lies under the lock is seen through it.
    void SetColor(DrawMode drawMode, Color color, bool isAdditionalLayer, float alphaOnAdditionalLayer)
    {
        const bool isEdited = drawMode == DrawMode::EDITOR;
        // Paper takes the tint but not its alpha, and keeps the sorting order that it came with.
        if (!isAdditionalLayer) return spriteRenderer->SetColor({color.r, color.g, color.b, isEdited ? 0.6f : 1});
        // Light is not tinted. It stays white, lies one order above the paper, at -8, and is
        // invisible in the editor.
        spriteRenderer->SetColor({1, 1, 1, isEdited ? 0 : alphaOnAdditionalLayer});
        spriteRenderer->SetSortingOrder(OriginLayerOrder + 1);
    }

    Tween& FadeOut(float duration) { return FadeTo(*spriteRenderer, 0, duration); }

    void Release() override
    {
        Recycler::Release();
        GetNode().SetLocalPosition({});
        spriteRenderer->SetColor({1, 1, 1, 1});
        // The paper's branch of SetColor() sets no order, so a sheet that last served as light
        // would lie too high as paper if it were not put back here.
        spriteRenderer->SetSortingOrder(OriginLayerOrder);
    }

private:
    static constexpr int OriginLayerOrder = -9;

    Weak<Image> spriteRenderer;
};

/// Sweet paper in the lock's colour, and in its middle a jar with the number that it still wants.
class CustomCollectColorLockView : public StackedViewOf<CustomCollectColorLock>
{
    DESCRIBE(CustomCollectColorLockView, StackedView, tileParent, jarParent, spriteRenderer, remainCount, priorityCount, animator,
             ShowCrashEffect)

public:
    bool HasAchieveAnimation() const override { return false; }

    void OnUpdateEntity(Tile& tile, Entity& entity, Layer visibleMaxLayer) override
    {
        StackedView::OnUpdateEntity(tile, entity, visibleMaxLayer);
        // In the editor the sheets are laid anew with each update, so that a changed size or
        // colour shows. Elsewhere an update leaves them alone.
        if (DrawMode() == Gildrake::DrawMode::EDITOR) SetSize();
        Redraw();
    }

    Task<> OnCollectEntity(Tile&, Entity&, Tile&, int) override
    {
        SimpleSound::Play("rappingCandy_earn");
        animator->SetTrigger("get");
        return Task<>::Done();
    }

    Task<> OnDestroyEntity(IGameView&, bool) override
    {
        SimpleSound::Play("rappingCandy");
        animator->SetTrigger("off");
        Sequence& fade = Sequence::Make();
        // The fades all start after 1 second and last half a second, so they end together with the
        // wait of 1.5 seconds below.
        for (const Weak<DynamicColorLockRenderer>& renderer : tileRenderers) fade.Insert(1, renderer->FadeOut(0.5f));
        fade.SetTarget(GetNode());
        SimpleSound::Play("bigfirerocket");
        co_await Frame.Delay(1.5, WhileInUse());
    }

    void DestroySelf() override
    {
        // The sheets hang below tileParent, so they go back to the pool before the base class
        // takes this view away.
        AbandonAllTile();
        StackedView::DestroySelf();
    }

    std::string GetDisplayText() const override
    {
        return "노말피스 모아야 열리는 캔디콜렉터\n모아야 하는 색상: " + CustomColorIndex::ColorIndexToString(TypedEntity()->Color()) +
               "\n왼쪽 아래 클릭-> 오른쪽 위로 드래그해서 배치\nX + 마우스 휠로 개수 변경가능\n한 레벨에 커튼 여러개면 W + 스크롤로 우선순위 설정\n"
               "It opens for pieces of this colour. Drag from the lower left to the upper right. X + wheel: how many; W + wheel: which opens "
               "first";
    }

private:
    // Bits, so that a corner can hold two edges: the upper left is Left | Top, 1 + 4 = 5.
    enum EdgeFlag { None = 0, Left = 1, Right = 2, Top = 4, Bottom = 8 };

    /// Nothing for what is no colour of a lock.
    static std::optional<Color> RendererColor(ColorIndex color)
    {
        // A real colour's Value() is the index of its row, so rows must keep the order of the
        // colours, and a new colour needs one of its own.
        static constexpr float Tints[][3] = {{255, 59, 116}, {255, 211, 0}, {52, 219, 0}, {0, 174, 255}, {225, 72, 255}, {255, 108, 0}};
        if (color == ColorIndex::ALL) return Color(1, 1, 1, 1);
        if (!CustomColorIndex::IsRealColor(color)) return {};
        const auto& [red, green, blue] = Tints[color.Value()];
        return Color(red / 255, green / 255, blue / 255, 1);
    }

    static std::string GetSpriteName(int edgeFlag, bool isAdditionalLayer)
    {
        // Left goes before Right, and Top before Bottom. The flags 5 give
        // "collect_color_lock_bg_L_top", with "_light" added for the light; no flags give
        // "collect_color_lock_bg_center".
        const char* column = edgeFlag & Left ? "L" : edgeFlag & Right ? "R" : "center";
        const char* row = edgeFlag & Top ? "_top" : edgeFlag & Bottom ? "_bottom" : "";
        return fmt::format("collect_color_lock_bg_{}{}{}", column, row, isAdditionalLayer ? "_light" : "");
    }

    bool ShowsIcon() const override { return false; }

    void Draw(Ptr<Tile>, Layer) override
    {
        animator->Restart();
        SetSize();
        Redraw();
        remainCount->GetNode().SetActive(!IsMission()); // a goal has its own number, and this one would always say 1
        priorityCount->GetNode().SetActive(DrawMode() == Gildrake::DrawMode::EDITOR);
    }

    void SetSize()
    {
        AbandonAllTile();
        jarParent->SetLocalPosition(Middle());
        // An icon is a single middle sheet, whatever size the lock has.
        if (IsMission() || IsPlacement())
        {
            AddRenderer(None, false, 0, 0);
            return;
        }
        const int width = TypedEntity()->Width(), height = TypedEntity()->Height();
        // Counted from the lower left. In a lock of 3 by 2, (0, 0) is Bottom | Left, (1, 0) is
        // Bottom and (2, 1) is Top | Right. A single row counts as the bottom, and a single column
        // as the left.
        for (int y = 0; y < height; ++y)
            for (int x = 0; x < width; ++x)
                AddTileRenderer((y == 0 ? Bottom : y == height - 1 ? Top : None) | (x == 0 ? Left : x == width - 1 ? Right : None), x, y);
    }

    void AddTileRenderer(int edgeFlag, int offsetX, int offsetY)
    {
        const std::optional<Color> tint = RendererColor(TypedEntity()->Color());
        if (const auto paper = AddRenderer(edgeFlag, false, offsetX, offsetY))
            paper->SetColor(DrawMode(), tint.value_or(Color(1, 1, 1, 1)), false, 1);
        // Light lies along the rim of a lock that has a tint. Inner tiles go without, and so does
        // a lock with no tint, whose paper is white.
        if (edgeFlag == None || !tint) return;
        if (const auto light = AddRenderer(edgeFlag, true, offsetX, offsetY)) light->SetColor(DrawMode(), *tint, true, 1);
    }

    Ptr<DynamicColorLockRenderer> AddRenderer(int edgeFlag, bool isAdditionalLayer, int offsetX, int offsetY)
    {
        const auto renderer = DynamicColorLockRenderer::Create(GetSpriteName(edgeFlag, isAdditionalLayer), *tileParent, offsetX, offsetY);
        if (renderer) tileRenderers.emplace_back(renderer);
        return renderer;
    }

    void AbandonAllTile()
    {
        // exchange() empties the list first, so a second call finds nothing to give back. The
        // links are weak, and a sheet that is already gone is passed over.
        for (const Weak<DynamicColorLockRenderer>& renderer : std::exchange(tileRenderers, {}))
            if (renderer) Q7NModule::VQPool::Pool::AbandonImmediate(renderer->GetNode());
    }

    void Redraw()
    {
        const Ptr<CustomCollectColorLock> lock = TypedEntity();
        if (!Assertion::Check(bool(lock), "(Redraw) entity is not CollectColorLock collectColorLock")) return;
        const char letter = CustomColorIndex::ColorIndexToChar(lock->Color(), 'r');
        // Without a tint for the lock's colour, the jar keeps the picture that it had.
        if (RendererColor(lock->Color()))
            spriteRenderer->SetSprite(letter == 'y' && YellowIsTrophies() ? "candyJar_y_marsh" : fmt::format("candyJar_{}", letter));
        remainCount->SetText(std::to_string(lock->Durability()));
        if (DrawMode() == Gildrake::DrawMode::EDITOR) priorityCount->SetText(fmt::format("Priority: {0}", lock->Order()));
    }

    /// By its animation, when the jar bursts. The entity may be gone by then.
    void ShowCrashEffect()
    {
        SimpleSound::Play("Color_changer_hit");
        EffectHandler::CreateEffect("CrashBombNormal", jarParent->Position());
        if (const auto board = CurrentGameData::View<IBoardShaker>()) board->ShakeBoard(1);
        // With no entity or no tint the scraps are left out; the sound and the burst above do not
        // depend on either.
        const std::optional<Color> tint = TypedEntity() ? RendererColor(TypedEntity()->Color()) : std::nullopt;
        const Ptr<EffectHandler> scraps = tint ? EffectHandler::CreateEffect("CrashCollectColorLock", jarParent->Position()) : nullptr;
        if (!scraps) return;
        for (Particles* particles : scraps->GetNode().GetAllBelow<Particles>()) particles->SetColor(*tint);
    }

    Weak<Node> tileParent, jarParent;
    Weak<Image> spriteRenderer;
    Weak<Text> remainCount, priorityCount;
    Animator animator{"get", "off"};
    std::vector<Weak<DynamicColorLockRenderer>> tileRenderers;
};

REGISTER(DynamicColorLockRenderer)
REGISTER(CustomCollectColorLockView)

}
