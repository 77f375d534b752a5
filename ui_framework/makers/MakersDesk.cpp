#include "ui_framework/makers/MakersDesk.h"

#include "engine/drawing/Camera.h"
#include "engine/drawing/Window.h"
#include "ui_framework/makers/FennixManager.h"
#include "ui_framework/makers/GameSpeed.h"

using namespace Engine;
using Q7NModule::Fennix::FennixManager;

MakersDesk::MakersDesk() : formerSize(Screen::Size())
{
    Window::Resize(WindowSize);
    GameSpeed::Set(1);
    FennixManager::ActivateGestureDetector(false);
}

MakersDesk::~MakersDesk()
{
    Window::Resize(formerSize);
    FennixManager::ActivateGestureDetector(true);
}
