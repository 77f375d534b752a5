#include <gtest/gtest.h>

#include "engine/animation/Animation.h"
#include "engine/scene/Template.h"
#include "ui_framework/pages/PageHandler.h"
#include "ui_framework/popups/PopupHandler.h"

using namespace Engine;

// Every component, field, reference, operation, sprite, sound, trigger and event that a template names exists in the code.
TEST(Templates, NameOnlyWhatExists)
{
    for (const auto& [name, path] : Template::All())
        if (const Ref<Template> loaded = Template::Named(name)) loaded->Check();
        else ADD_FAILURE() << path << " cannot be loaded";
    for (const std::string& problem : Template::TakeProblems()) ADD_FAILURE() << problem;
}

// A figure whose mood is misspelt would show another.
TEST(Templates, AnimationsBeginWithAStateThatTheyHave)
{
    for (const auto& [name, path] : Template::All())
        for (const Animation* animation : Template::Named(name)->Prototype().GetAllBelow<Animation>(true))
        {
            std::string start;
            const auto read = [&]<class T>(std::string_view, T member)
            {
                if constexpr (std::same_as<T, std::string Animation::*>) start = animation->*member;
            };
            Animation::DescribeMembers(read);
            if (animation->File() && !start.empty())
                EXPECT_TRUE(animation->File()->HasState(start)) << path << ": " << animation->GetNode().Path() << ": " << start;
        }
}

// Screens are opened by name, so a template that is called a popup or a page is one.
TEST(Templates, ScreensHaveTheirComponents)
{
    using namespace Q7NModule::Thimbrel;
    for (const auto& [name, path] : Template::All())
    {
        const Ref<Template> loaded = Template::Named(name);
        if (!loaded || name == "Popup" || name == "MissionFailPopup") continue; // the frame that they share, and a part of one
        if (name.ends_with("Popup")) EXPECT_TRUE(loaded->Prototype().Get<PopupHandler>()) << path;
        if (name.ends_with("Page")) EXPECT_TRUE(loaded->Prototype().Get<PageHandler>()) << path;
    }
}
