#pragma once

#include "tools/editor/EditGameView.h"
#include "tools/editor/EditInspectorUI.h"
#include "ui_framework/ScreenHandler.h"

namespace Custom
{

class EditView;

/// Who shows the level editor: he brings the game that the levels are for, and plays them. An Object too.
class IEditViewInitializer
{
public:
    virtual Ref<IGameInitializer> GameInitializer() = 0;
    virtual Ref<ILevelInitializer> LevelInitializer() = 0; // makes the default level
    virtual void Play(EditView& view) = 0; // the level at hand, with nothing left to be saved

    virtual void OnEnterEditView(EditView& view) {}
    virtual void OnInitialize(EditView& view) {} // all its parts are there, and no level yet
    virtual void OnLeaveEditView(EditView& view) {}

protected:
    ~IEditViewInitializer() = default;
};

/// The level editor itself, on the root of its template: brings the palette, the board and the inspector together.
class EditView final : public Component, public Q7NModule::Core::IEscapeListener
{
    DESCRIBE(EditView, Component, editTool, editGameView, editInspector, editInspectorUI, title, description, Play, Undo, Redo,
             ResetTimeScale)

public:
    void Initialize(IEditViewInitializer& shownBy);
    void LoadLevel(); // the last one that was edited, or else a new one

    EditGameController& Controller() const { return *controller; }
    EditInspector& Inspector() const { return *editInspector; }
    EditGameView& Board() const { return *editGameView; }
    EditTool& Palette() const { return *editTool; }

    Task<> Play();
    void Undo();
    void Redo();
    void ResetTimeScale(); // some arrow keys also change how fast the game runs
    void OnEscape() override; // unmarks the palette, or else the board

protected:
    void OnEnabled() override;
    void OnUpdate() override;
    void OnDisabled() override;

private:
    std::string Describe(Vector2 pointer) const; // what lies there

    Weak<EditTool> editTool;
    Weak<EditGameView> editGameView;
    Weak<EditInspector> editInspector;
    Weak<EditInspectorUI> editInspectorUI;
    Weak<Text> title, description;

    Weak<IEditViewInitializer> initializer; // while it is shown
    Ref<IGameInitializer> game;
    Ref<EditGameController> controller;
};

/// Opens the level editor over whatever is on the screen, for a program that has no page for it:
///     LevelEditorHelper::Initialize(*host);
///     LevelEditorHelper::ShowEditor();
class LevelEditorHelper
{
public:
    static void Initialize(IEditViewInitializer& host) { initializer = &host; }
    static bool IsInitialized() { return bool(initializer); }

    static void ShowEditor(); // upright where the screen is
    static void DestroyEditor(); // and what was not saved with it
    static Ptr<EditView> View() { return view; }

    /// The template of a host that has one of his own.
    [[clang::no_destroy]] static inline std::string CustomViewName = "CustomEditView";

private:
    [[clang::no_destroy]] static inline Weak<IEditViewInitializer> initializer;
    [[clang::no_destroy]] static inline Weak<EditView> view;
};

}
