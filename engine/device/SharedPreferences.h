#pragma once

#include "engine/device/Service.h"

#include <string>

namespace Engine
{

/// A phone's private settings, in which SDKs leave values for the app: files on Android, the app's defaults on iOS, where the file's name
/// says nothing. A value of another type throws.
class SharedPreferences
{
public:
    static SharedPreferences& Get() { return Service<SharedPreferences>::Get(); }
    virtual ~SharedPreferences() = default;

    virtual int getInt(const std::string& file, const std::string& key, int defaultValue) = 0;
    virtual float getFloat(const std::string& file, const std::string& key, float defaultValue) = 0;
    virtual std::string getString(const std::string& file, const std::string& key, const std::string& defaultValue) = 0;
};

}
