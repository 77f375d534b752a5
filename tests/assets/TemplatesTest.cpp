#include <gtest/gtest.h>

#include "engine/scene/Template.h"

using namespace Engine;

// Every component, field, reference, operation, sprite, sound, trigger and event that a template names exists in the code.
TEST(Templates, NameOnlyWhatExists)
{
    for (const auto& [name, path] : Template::All())
        if (const Ref<Template> loaded = Template::Named(name)) loaded->Check();
        else ADD_FAILURE() << path << " cannot be loaded";
    for (const std::string& problem : Template::TakeProblems()) ADD_FAILURE() << problem;
}
