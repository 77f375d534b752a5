/*
 * Joins the palette, the board and the inspector into one editor and ties it to the host that
 * shows it. Initialize has to come before LoadLevel and Play, because it makes the game and the
 * controller that the parts work on. The host is held from there until OnDisabled, and Play and
 * OnUpdate also read that field as the sign that the editor is in use. LevelEditorHelper makes the
 * same calls for a single editor laid over the screen.
 */
#include "tools/editor/EditView.h"

#include "engine/input/Input.h"
#include "engine/scene/Template.h"
#include "engine/text/AsWritten.h"
#include "foundation/utility/ColoredDebug.h"
#include "tools/editor/CopyAndPasteHandler.h"
#include "tools/editor/Kestrune.h"
#include "tools/levels/SketchWords.h"
#include "ui_framework/input_locks/EscapeButtonHandler.h"
#include "ui_framework/makers/GameSpeed.h"
#include "ui_framework/makers/HotKeys.h"

namespace Custom
{

using Q7NModule::Core::EscapeButtonHandler;
using Q7NModule::HotKeyView::HotKeyHelper;
using Q7NModule::Kestrune::KestruneHelper;

REGISTER(EditView, {"HotKey", "Play", "A: 게임 실행 / play"})

void EditView::OnEnabled() { HotKeyHelper::AddKeyBindings(*this); }

void EditView::OnDisabled()
{
    HotKeyHelper::RemoveKeyBindings(*this);
    // The field is emptied before the host is told, so being disabled once more, even from within
    // OnLeaveEditView, tells nobody twice.
    if (const Ptr<IEditViewInitializer> host = std::exchange(initializer, nullptr).IfAlive()) host->OnLeaveEditView(*this);
}

void EditView::Initialize(IEditViewInitializer& shownBy)
{
    initializer = &shownBy;
    ResetTimeScale();
    shownBy.OnEnterEditView(*this);
    game = shownBy.GameInitializer();
    controller = New<EditGameController>(*game, Ptr<IEditGameView>(editGameView.IfAlive()));
    editInspector->Initialize(*controller, shownBy.LevelInitializer());
    // Drops whatever has been listening up to here. What the board, the inspector's page or the
    // host may add further down stays.
    editInspector->OnLoadLevel.Clear();
    editInspector->OnDefaultLevel.Clear();
    editTool->Initialize(*controller);
    editGameView->Initialize(*editInspector, *editTool);
    editInspectorUI->Initialize(*editInspector, *editGameView);
    shownBy.OnInitialize(*this);
}

void EditView::LoadLevel()
{
    if (editInspector->LoadLevel(false)) return;
    EditInspector::SetLevelIndex(0);
    // Only started, not awaited: the new level may still be unfinished when this returns.
    editInspector->CreateNewLevel().Start();
}

Task<> EditView::Play()
{
    if (co_await editInspector->CheckModified() != EditInspector::Changes::Saved) co_return;
    // Errors are told but do not keep the level from being played: no answer is looked at here.
    co_await EditInspector::TellOfErrors(editInspector->CheckLevelClearVerification()); // the file may have come from elsewhere
    if (initializer) initializer->Play(*this); // it may be closed by now
}

void EditView::Undo() { KestruneHelper::Undo(); }
void EditView::Redo() { KestruneHelper::Redo(); }
void EditView::ResetTimeScale() { GameSpeed::Set(1); }

void EditView::OnEscape()
{
    // One press takes one step: while a tool is marked, the board is not asked until the next
    // press.
    if (editTool->GetCurrentEntityView()) editTool->UnSelectEntity();
    else editGameView->GetNode().Get<EditGameViewCopyAndPasteHandler>()->OnEscape();
}

void EditView::OnUpdate()
{
    // Without a host there may be no game yet, and Describe dereferences it.
    if (!initializer) return;
    title->SetText(fmt::format("Level {}{}", EditInspector::LevelIndex(), editInspector->Modified() ? " *" : ""));
    description->SetText(AsWritten(Describe(Input::Pointer())));
}

std::string EditView::Describe(Vector2 pointer) const
{
    const SketchWords words(*game);
    if (const Ptr<View::EntityView> tool = editTool->At(pointer))
    {
        const Entity& entity = *tool->GetEntity();
        const bool hasWord = game->EntityTemplates().contains(entity.Index()); // what only changes a cell has none
        return (hasWord ? words.Write(entity) + "\n" : "") + tool->GetDisplayText();
    }
    const Ptr<Tile> tile = editGameView->TileAt(pointer);
    if (!tile) return "The left button paints, the right one erases.\nF1 lists the keys.";
    std::string text = fmt::format("column {}, row {}\n", tile->X(), tile->Y());
    for (const Entity* entity : tile->Entities()) text += words.Write(*entity) + "\n";
    return text;
}

// ---- without a page

void LevelEditorHelper::ShowEditor()
{
    using Q7NModule::Utility::ColoredDebug, Q7NModule::Utility::DebugColor;
    if (!IsInitialized())
        return ColoredDebug::Log("초기화되지 않았습니다. LevelEditorHelper.Initialize() 함수를 먼저 불러주세요.", DebugColor::Red);
    if (view) return ColoredDebug::Log("이미 열려있습니다.", DebugColor::Red);

    // A square screen counts as upright. The host's own template, where it exists, goes before
    // both.
    const char* usual = Screen::Size().x > Screen::Size().y ? "EditViewHorizontal" : "EditViewVertical";
    view = Template::Named(Template::Exists(CustomViewName) ? CustomViewName : usual)->Make()->Get<EditView>();
    EscapeButtonHandler::Instance().PushListener(*view);
    view->Initialize(*initializer);
    view->LoadLevel();
}

void LevelEditorHelper::DestroyEditor()
{
    if (!view) return Q7NLogger::LogWarning("no level editor is open");
    // The listener is taken off while the view can still be dereferenced, so before its node is
    // destroyed.
    EscapeButtonHandler::Instance().RemoveListener(*view);
    view->GetNode().DestroyNow();
}

}
