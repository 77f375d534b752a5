/*
 * Readies a page as it is entered: its parameter is taken first, so that Initialize and the page's
 * own OnWillEnter can already read it.
 */
#include "game/app/Page.h"

#include "engine/drawing/Canvas.h"
#include "game/Prelude.h"

REGISTER(CustomPageHandler)

void CustomPageHandler::OnWillEnter(const std::any& param)
{
    TakeParameter(param);
    Guard([&] { Initialize(); });
    OnWillEnter();
}

void CustomPageHandler::Initialize()
{
    if (GetNode().Children().empty()) return Q7NLogger::LogWarning("{} is empty", GetName());
    if (Canvas* canvas = GetNode().Children().front()->Get<Canvas>()) canvas->SetCamera(Camera::Main());
}
