/*
 * Shows and hides a popup and lifts its canvases and sorting groups to one common order and back.
 * The first call that asks for an order records the carriers with the values they have then, and
 * setting, reading and resetting all work on that record. The canvas variant leaves its node
 * active when it hides and switches the canvases it gathered at its creation.
 */
#include "ui_framework/popups/PopupHandler.h"

#include "engine/core/Log.h"
#include "engine/drawing/Canvas.h"
#include "engine/drawing/SortingGroup.h"

namespace Q7NModule::Thimbrel
{

using namespace Engine;

REGISTER(PopupHandler)
REGISTER(CanvasPopupHandler)

void PopupHandler::Show() { GetNode().SetActive(true); }
void PopupHandler::Hide() { GetNode().SetActive(false); }
std::string PopupHandler::GetName() const { return ShortName(typeid(*this)); }

Ptr<IPopupAnimation> PopupHandler::GetAnimation()
{
    if (!animation) animation = GetNode().Get<IPopupAnimation>();
    return animation;
}

const std::vector<PopupHandler::SortingObject>& PopupHandler::SortingObjects()
{
    // Recorded once, before SetSortingOrder writes anything, so the initial values are the popup's
    // own. Carriers added below the node later are not in it.
    if (sortingObjects) return *sortingObjects;
    sortingObjects.emplace();
    for (Canvas* canvas : GetNode().GetAllBelow<Canvas>(true)) sortingObjects->push_back({canvas, canvas->SortingOrder()});
    for (SortingGroup* group : GetNode().GetAllBelow<SortingGroup>(true)) sortingObjects->push_back({group, group->SortingOrder()});
    return *sortingObjects;
}

int PopupHandler::GetSortingOrder()
{
    int highest = 0;
    // A carrier that is gone counts with its recorded value. As the search starts at 0, a popup
    // with only negative orders gives 0.
    for (const auto& [carrier, initialValue] : SortingObjects())
        highest = std::max(highest, carrier ? carrier->SortingOrder() : initialValue);
    return highest;
}

void PopupHandler::SetSortingOrder(int value)
{
    for (const SortingObject& object : SortingObjects())
        if (object.carrier) object.carrier->SetSortingOrder(value);
}

void PopupHandler::ResetSortingOrder()
{
    for (const SortingObject& object : SortingObjects())
        if (object.carrier) object.carrier->SetSortingOrder(object.initialValue);
}

void PopupHandler::OnEnabled()
{
    // without a camera of its own a canvas follows the main one, also into the next scene
    for (Canvas* canvas : GetNode().GetAllBelow<Canvas>(true)) canvas->SetCamera(nullptr);
}

void CanvasPopupHandler::OnCreated()
{
    for (Canvas* canvas : GetNode().GetAllBelow<Canvas>(true)) canvases.emplace_back(canvas);
}

void CanvasPopupHandler::Show()
{
    GetNode().SetActive(true);
    for (const Weak<Component>& canvas : canvases)
        if (canvas) canvas->SetEnabled(true);
}

void CanvasPopupHandler::Hide()
{
    for (const Weak<Component>& canvas : canvases)
        if (canvas) canvas->SetEnabled(false);
}

bool CanvasPopupHandler::IsActivePopup() const
{
    // The node stays active after Hide, so the first canvas has to tell. With no canvases, or with
    // the first one gone, the popup counts as inactive.
    return IsActive() && !canvases.empty() && canvases.front() && canvases.front()->IsEnabled();
}

}
