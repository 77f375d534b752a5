#include "game/app/CurtainHelper.h"

#include "engine/drawing/Fades.h"
#include "engine/scene/Scene.h"
#include "game/app/SwitchSceneManager.h"
#include "game/Prelude.h"
#include "ui_framework/pools/Pool.h"

REGISTER(CurtainHandler)
REGISTER(PreserveSceneObject)

Task<> CurtainHelper::ShowAsync(Ptr<Camera> cam, int sortingOrder, float dur, std::vector<Ref<Node>> frontObjects)
{
    if (!curtainHandler) curtainHandler = Q7NModule::VQPool::Pool::GetItem<CurtainHandler>();
    if (!Assertion::Check(bool(curtainHandler), "(ShowAsync) curtainHandler is null!")) co_return;
    curtainHandler->Canvas().SetCamera(cam);
    curtainHandler->Canvas().SetSorting(SortingLayer::Front, sortingOrder);

    for (const Ref<Node>& node : frontObjects) inFront.push_back({node, {}});
    for (FrontObject& object : inFront)
    {
        object.lift = {};
        if (object.node) object.lift = Lift(*object.node, SortingLayer::Front, ++sortingOrder, false);
    }

    Image& veil = curtainHandler->CurtainImage();
    Tweens::KillTarget(veil);
    veil.SetColor({0, 0, 0, dur > 0 ? 0 : 0.8f});
    if (dur > 0) co_await FadeTo(veil, 0.8f, dur).Ended();
}

Task<> CurtainHelper::HideAsync(float dur)
{
    if (!curtainHandler)
    {
        inFront.clear();
        co_return;
    }
    Image& veil = curtainHandler->CurtainImage();
    Tweens::KillTarget(veil);
    co_await FadeTo(veil, 0, dur)
        .OnComplete([]
    {
        inFront.clear();
        if (curtainHandler) Q7NModule::VQPool::Pool::AbandonImmediate(std::exchange(curtainHandler, nullptr)->GetNode());
    }).Ended();
}

/// Whoever would have lifted it goes with the page.
static const ListEntry liftsTheCurtain(SwitchSceneManager::Leaving, 20, [] { CurtainHelper::HideAsync(0).Start(); });

bool CurtainHelper::IsShowing()
{
    return curtainHandler && curtainHandler->GetNode().IsActiveSelf() && curtainHandler->CurtainImage().GetColor().a > 0;
}

void PreserveSceneObject::OnCreated() { Scenes::Keep(GetNode()); }
