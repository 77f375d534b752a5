/*
 * Gives a makers' page its window size and game speed while the object lives; Update, called in
 * each frame, holds the speed at 1.
 */
#include "ui_framework/makers/MakersDesk.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Window.h"
#include "ui_framework/makers/GameSpeed.h"
#include "ui_framework/makers/HotKeys.h"
#include "ui_framework/popups/PopupManager.h"

using namespace Engine;
using Q7NModule::HotKeyView::HotKeyHelper;

// The size is read before Resize changes it, so the destructor can put it back.
MakersDesk::MakersDesk() : formerSize(Screen::Size())
{
    ++open;
    Window::Resize(WindowSize);
    GameSpeed::Set(1);
}

MakersDesk::~MakersDesk()
{
    --open;
    HotKeyHelper::EnableHotKey();
    Window::Resize(formerSize);
}

void MakersDesk::Update() const
{
    GameSpeed::Set(1); // the arrows work here, and are the game's speed keys too
    if (Q7NModule::Thimbrel::PopupManager::ActivePopupCount() > 0) HotKeyHelper::DisableHotKey();
    else HotKeyHelper::EnableHotKey();
}
