/*
 * Lets a tester set the sizes, tray offsets and turns of the sweets by numbers or arrow keys and
 * see the result at once. OnWillEnter takes the loaded sizes into data, builds one small picture
 * for each kind and chooses the first. From then on the panel's rows and the arrows change data,
 * and OnUpdate places the models anew from it in each frame, so an edit need not announce itself.
 * Save hands data to the loader and then renews the saved text, with which Modified compares.
 */
#include "game/modes/match3d/editor/Match3DSizeEditorPage.h"

#include "engine/input/Input.h"
#include "engine/input/Keyboard.h"
#include "engine/scene/Template.h"
#include "game/app/SwitchSceneManager.h"
#include "game/data/Define.h"
#include "game/lobby/CheatElements.h"
#include "game/ui/MessageBoxAnim.h"
#include "game/ui/MessageBoxPopup.h"

namespace Custom
{

using Match3D::EntitySizeData, Match3D::SizeDataLoader;

// The hot keys name Save and GoToMainScene by strings, and both names also stand in the DESCRIBE
// list of the class, so a renamed method has to be changed in both places.
REGISTER(Match3DSizeEditorPage, {"HotKey", "Save", "S: 저장 / save"},
         {"HotKey", "GoToMainScene", "Escape: 메인씬으로 돌아감 / to the lobby"}, {"Cheat", "GoToMainScene", "Go To MainScene"})

static const ListEntry sizesEditorRoute(SwitchSceneManager::Pages, PageType::Match3DSizeEdit, []
{
    // WaitUntilReady asks the same question as the start of OnWillEnter. When that method turns
    // back there, desk stays empty and OnUpdate touches neither the list nor the preview.
    return PageRoute{.pageName = "Match3DSizeEditorPage",
                     .sceneName = "Match3DSizeEditorScene",
                     .WaitUntilReady = []() -> Task<bool> { co_return ::Define::IsTesting(); }};
});

static const ListEntry sizesEditorButton(CheatElements::Strip, 42, []
{ return CheatElements::StripButton{"3D sizes", [](const std::string&) { SwitchSceneManager::SwitchPage(PageType::Match3DSizeEdit); }}; });

static constexpr float ListSize = 96, PreviewSize = 320; // of a mesh whose ratio is 1
static constexpr float PreviewInHeap = 0.6f; // which leaves room for one that is twice as large

void Match3DSizeEditorPage::OnWillEnter()
{
    if (!::Define::IsTesting()) return;
    desk.emplace();
    data = SizeDataLoader::Data();
    while (list->ChildCount() > 0) list->Child(0).DestroyNow();
    const std::vector<std::string> kinds = Match3D::EditorController::Catalogue();
    // Must come before the text is taken into saved: whatever this changes in data would otherwise
    // count as an edit by the maker.
    data.UpdateTypes(kinds);
    saved = WriteJson(ToJson(data));
    BeginWork();
    for (const std::string& kind : kinds)
    {
        SweetPreview& one = *Template::Named("SweetPreview")->Make(list.IfAlive())->Get<SweetPreview>();
        one.Init(kind, ListSize);
        one.ShowModel(true);
        // The kind is captured by value, since the vector it comes from ends with this method
        // while the handler stays. The mouse button makes no difference here.
        one.Clicked.Add(*this, [this, kind](int) { Choose(kind); });
    }
    // Comes last because it reads the ratios from data and gives the preview the kind that Draw
    // looks up in each frame. front() needs at least one kind in the catalogue.
    Choose(kinds.front());
}

// The preview takes over the present ratios of all kinds and loses the turn given by the arrows.
// The rows are built again because their heading is made from the name; their values look up
// chosen each time they are asked.
void Match3DSizeEditorPage::Choose(const std::string& kind)
{
    chosen = kind;
    turn = {};
    previewPlayRatio = data.totalPlaySceneRatio;
    previewUIRatio = data.totalUIScaleRatio;
    preview->Init(kind, PreviewSize);
    preview->ShowModel(true);
    ShowRows();
}

void Match3DSizeEditorPage::ChangeTab(Tab tab)
{
    currentType = tab;
    ShowRows();
}

void Match3DSizeEditorPage::OnDidLeave()
{
    EndWork();
    // An empty desk is also what makes OnUpdate return at once.
    desk.reset();
}

void Match3DSizeEditorPage::GoToMainScene() { SwitchSceneManager::SwitchPage(PageType::Level); }

bool Match3DSizeEditorPage::Save()
{
    // If this fails, saved keeps its old text, so Modified() still reports the edits, and
    // SaveChanges passes the false on.
    if (!Guard([&] { return SizeDataLoader::Save(data), true; }))
    {
        MessageBoxPopup::TellOfLostFile(Match3D::MakersFiles::Sizes()).Start();
        return false;
    }
    saved = WriteJson(ToJson(data));
    MessageBoxAnim::ShowText("The sizes are saved", 1000, 1);
    return true;
}

// ---- what is seen

void Match3DSizeEditorPage::Draw(SweetPreview& shown) const
{
    const std::string& kind = shown.Kind();
    const bool isPreview = &shown == preview.IfAlive(), isInTray = currentType == Tab::UI;
    const float room = isPreview ? PreviewSize : ListSize;
    const Vector3 mesh = shown.Model().GetMesh()->Size(), middle(0, isPreview ? 0.f : 12.f, 0); // above its name
    Node& model = shown.Model().GetNode();
    Match3D::AllEntitiesSizeData sizes;
    // The list follows the ratio of all kinds at once, the preview only later. If it goes from 1
    // to 1.5, the list is drawn with 1.5 and the preview still with 1, until a kind is chosen or
    // this one is given a size.
    sizes.totalPlaySceneRatio = isPreview ? previewPlayRatio : data.totalPlaySceneRatio;
    sizes.totalUIScaleRatio = isPreview ? previewUIRatio : data.totalUIScaleRatio;
    sizes.sizes = {data.Find(kind)};
    shown.ShowSlot(isInTray);
    if (isInTray)
    {
        const EntitySizeData size = data.Find(kind);
        // Offsets are kept in units of the tray, so they shrink and grow with the picture. With a
        // SlotHeight of 160, a point would be 2 in the preview (320 / 160) and 0.6 in the list (96
        // / 160).
        const float point = room / data.SlotHeight; // of the game's tray
        model.SetScale(point * sizes.SlotScale(kind, mesh));
        model.SetLocalRotation(size.SlotRotation());
        model.SetLocalPosition(middle + Vector3(size.slotPosX, size.slotPosY, 0) * point);
        return;
    }
    const EntitySizeData saved = SizeDataLoader::Data().Find(kind);
    // The longer of width and height is fitted to the room; depth does not count. A mesh of 2 by 1
    // gets 320 * 0.6 / 2 = 96 in the preview and 96 / 2 = 48 in the list, each times its
    // PlayScale.
    model.SetScale(room * (isPreview ? PreviewInHeap : 1) / std::max(mesh.x, mesh.y) * sizes.PlayScale(kind));
    model.SetLocalRotation(Quaternion::Euler(Vector3(saved.rotateX, saved.rotateY, saved.rotateZ) + (isPreview ? turn : Vector3())));
    model.SetLocalPosition(middle);
}

void Match3DSizeEditorPage::OnUpdate()
{
    if (!desk) return;
    desk->Update();
    CheckArrows();
    for (SweetPreview* one : list->GetAllBelow<SweetPreview>())
    {
        one->SetMark(one->Kind() == chosen);
        Draw(*one);
    }
    Draw(*preview);
}

// ---- numbers

/// Neither too small to be seen nor too large for the box.
static float Bounded(float size) { return std::clamp(size, 0.1f, 5.f); }

void Match3DSizeEditorPage::ShowRows()
{
    // Both lambdas refer to the member of data itself, so the row shows and changes it directly,
    // for as long as the page lives.
    const auto ofAll = [](float& size)
    { return PanelValue<float>{[&size] { return size; }, [&size](float value) { size = Bounded(value); }}; };
    const auto number = [this](float EntitySizeData::* member)
    {
        return PanelValue<float>{[this, member] { return data.Find(chosen).*member; }, [this, member](float value)
        {
            // Only the two ratios are kept between 0.1 and 5; offsets and angles may take any
            // value, also negative ones. A new ratio also brings the preview up to date with the
            // ratio of all kinds.
            const bool isSize = member == &EntitySizeData::playSceneScaleRatio || member == &EntitySizeData::oneToOneScaleRatio;
            data.Of(chosen).*member = isSize ? Bounded(value) : value;
            if (member == &EntitySizeData::playSceneScaleRatio) previewPlayRatio = data.totalPlaySceneRatio;
            if (member == &EntitySizeData::oneToOneScaleRatio) previewUIRatio = data.totalUIScaleRatio;
        }};
    };
    // The value is the index of the choice, so the two labels below must keep the order of Tab.
    const PanelValue<int> tab{[this] { return int(currentType); }, [this](int value) { ChangeTab(Tab(value)); }};
    std::vector<PanelRow> lines{PanelRow::Choice("Shown", {"in the heap", "in the tray"}, tab), PanelRow::Heading(chosen)};
    if (currentType == Tab::Play)
    {
        lines.push_back(PanelRow::Value("All kinds", ofAll(data.totalPlaySceneRatio)));
        lines.push_back(PanelRow::Value("This kind", number(&EntitySizeData::playSceneScaleRatio)));
        lines.push_back(PanelRow::Info([] { return std::string("The arrows turn it, to look at it from all sides."); }));
    }
    else
    {
        lines.push_back(PanelRow::Value("All kinds", ofAll(data.totalUIScaleRatio)));
        lines.push_back(PanelRow::Value("This kind", number(&EntitySizeData::oneToOneScaleRatio)));
        lines.push_back(PanelRow::Value("To the right", number(&EntitySizeData::slotPosX)));
        lines.push_back(PanelRow::Value("Up", number(&EntitySizeData::slotPosY)));
        lines.push_back(PanelRow::Value("Turned, x", number(&EntitySizeData::rotateX)));
        lines.push_back(PanelRow::Value("Turned, y", number(&EntitySizeData::rotateY)));
        lines.push_back(PanelRow::Value("Turned, z", number(&EntitySizeData::rotateZ)));
        // nudge is the index into these labels, which therefore must stand in the order of the
        // enum Nudge: "its size" is 3, as is Nudge::Size.
        lines.push_back(PanelRow::Choice("The arrows change", {"to the right", "turned, y", "turned, z", "its size", "up", "turned, x"},
                                         PanelValue<int>::Of(nudge)));
        lines.push_back(PanelRow::Value("by, a frame", PanelValue<float>::Of(delta)));
        lines.push_back(PanelRow::Buttons({{"Less", [this] { OnClickArrow(-1); }}, {"More", [this] { OnClickArrow(1); }}}));
    }
    lines.push_back(PanelRow::Buttons({{"Save", [this] { Save(); }},
                                       {"Levels", [] { SwitchSceneManager::SwitchPage(PageType::Match3DLevelEdit); }},
                                       {"To the lobby", [this] { GoToMainScene(); }}}));
    rows->Show(lines);
}

// Points into the record of the chosen kind within data, so the pointer is for immediate use and
// not to be kept.
float* Match3DSizeEditorPage::Nudged()
{
    EntitySizeData& size = data.Of(chosen);
    switch (Nudge(nudge))
    {
    case Nudge::PosX: return &size.slotPosX;
    case Nudge::RotationY: return &size.rotateY;
    case Nudge::RotationZ: return &size.rotateZ;
    case Nudge::Size: return &size.oneToOneScaleRatio;
    case Nudge::PosY: return &size.slotPosY;
    case Nudge::RotationX: return &size.rotateX;
    }
    return nullptr;
}

void Match3DSizeEditorPage::CheckArrows()
{
    // Otherwise the arrows that move the cursor in a number field would also change the sweet.
    if (Keyboard::IsTyping()) return;
    if (currentType == Tab::Play)
    {
        constexpr float degrees = 180; // a second
        // Only one key counts in a frame, with left before right, up and down. The turn depends on
        // time: a frame of 0.02 seconds adds 3.6 degrees. It goes into turn, not into data, so it
        // is not saved.
        if (Input::IsDown(Key::Left)) turn.y += degrees * Frame.Delta;
        else if (Input::IsDown(Key::Right)) turn.y -= degrees * Frame.Delta;
        else if (Input::IsDown(Key::Up)) turn.x -= degrees * Frame.Delta;
        else if (Input::IsDown(Key::Down)) turn.x += degrees * Frame.Delta;
        return;
    }
    // Relies on the order of Nudge: values up to RotationZ listen to left and right, the later
    // ones to up and down. Right and up add, left and down subtract.
    const bool isSideways = Nudge(nudge) <= Nudge::RotationZ;
    if (Input::IsDown(isSideways ? Key::Left : Key::Up)) OnClickArrow(isSideways ? -1 : 1);
    else if (Input::IsDown(isSideways ? Key::Right : Key::Down)) OnClickArrow(isSideways ? 1 : -1);
}

void Match3DSizeEditorPage::OnClickArrow(float way)
{
    // Writes past the setters of the rows, so the bounds and the preview's ratio are seen to again
    // below. With a size of 4.5 and a delta of 1, one step up gives 5.5, which is cut to 5.
    float* const value = Nudged();
    *value += way * delta;
    if (Nudge(nudge) != Nudge::Size) return;
    *value = Bounded(*value);
    previewUIRatio = data.totalUIScaleRatio;
}

}
