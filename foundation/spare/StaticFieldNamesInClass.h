#pragma once

#include "engine/core/Describe.h"

namespace Q7NModule::Utility
{

/// The names of a class's static fields, of which an inspector lets one be chosen.
struct StaticFieldNamesInClass
{
    std::vector<std::string> fieldNames;

    explicit StaticFieldNamesInClass(const Engine::Description& type) : fieldNames(type.staticFields.begin(), type.staticFields.end()) {}
};

}
