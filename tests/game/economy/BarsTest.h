#pragma once

#include "engine/drawing/Canvas.h"
#include "engine/drawing/Opacity.h"
#include "engine/scene/Template.h"
#include "game/ui/PopupUtility.h"
#include "tests/game/economy/Owning.h"
#include "tests/GameTest.h"

struct BarsTest : GameTest
{
    /// A canvas "Sheet" over the page, with the two bars on it.
    static Engine::Node& ShowSheet()
    {
        using namespace Engine;
        WaitForPage();
        const Ref<Node> sheet = Node::Create("Sheet");
        sheet->Add<Canvas>().SetSorting(SortingLayer::Tool, 0);
        Template::Named("StatusBars")->Make(sheet)->Get<Opacity>()->SetTouchable(true);
        Step();
        return *sheet;
    }
};
