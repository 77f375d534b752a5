#include "tests/ui_framework/ScreenTest.h"

#include "game/ui/PopupUtility.h"

using namespace Engine;
struct Kit : ScreenTest {};
TEST_F(Kit, Shots)
{
    Folders::SetData("/tmp/lk/data");
    Q7NModule::Thimbrel::PopupManager::SetPopupController(New<Q7NModule::Thimbrel::PopupInstantiateController>());
    Template::Read(R"(<node><Canvas sortingLayer="Default"/><node><Image sprite="Meadow"/></node></node>)", "m")->Make(world);
    for (const char* name : {"ModelOffer", "ModelReward", "ModelList"})
    {
        PopupUtility::Show(name);
        Step(100);
        Shoot(name);
        PopupUtility::CloseAll();
        Step(30);
    }
    Template::Named("KitSheet")->Make(world);
    Step(60);
    Shoot("KitSheet");
}
