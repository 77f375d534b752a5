/*
 * Keeps one static table from node names to overlays, through which Show, Close and IsActive find
 * their target. OverlayParent enters the overlays below its node when it is created and takes the
 * same names out when it is destroyed, so calls by name must fall between the two. Whether an
 * overlay is open is read from its node's active flag, which makes a second Show or Close do
 * nothing.
 */
#include "ui_framework/spare/OverlayManager.h"

#include "ui_framework/popups/PopupManager.h"

namespace Q7NModule::Thimbrel
{

using namespace Engine;

REGISTER(OverlayHandler)
REGISTER(OverlayParent)

void OverlayManager::Show(const std::string& name, const std::any& param)
{
    OverlayHandler& overlay = *overlays.at(name);
    if (overlay.GetNode().IsActiveSelf()) return;
    // Active before the enter calls, so a handler that shows itself again from there returns at
    // the check above.
    overlay.GetNode().SetActive(true);
    overlay.OnWillEnter(param);
    overlay.OnDidEnter(param);
}

void OverlayManager::Close(const std::string& name)
{
    OverlayHandler& overlay = *overlays.at(name);
    if (!overlay.GetNode().IsActiveSelf()) return;
    overlay.OnWillLeave();
    overlay.OnDidLeave();
    overlay.GetNode().SetActive(false);
}

bool OverlayManager::IsActive(const std::string& name) { return overlays.at(name)->GetNode().IsActiveSelf(); }

void OverlayManager::Add(const std::string& name, OverlayHandler& overlay)
{
    if (!overlays.try_emplace(name, &overlay).second) throw std::invalid_argument(fmt::format("there is another overlay {}", name));
}

void OverlayParent::OnCreated()
{
    if (PopupManager::Controller()) PopupManager::ClearAll();
    for (OverlayHandler* overlay : GetNode().GetAllBelow<OverlayHandler>(true))
    {
        overlay->GetNode().SetActive(false);
        // Add comes before push_back: if it throws on a taken name, OnDestroyed will not remove
        // the other overlay's entry.
        OverlayManager::Add(overlay->GetNode().Name(), *overlay);
        overlays.push_back(overlay->GetNode().Name());
    }
}

void OverlayParent::OnDestroyed()
{
    for (const std::string& overlay : overlays) OverlayManager::Remove(overlay);
}

}
