#pragma once

#include "engine/device/Service.h"

#include <string>
#include <vector>

namespace Engine
{

/// An ad network that is reached through mediation; the game only sets its options. The calls throw in an app that is built without it.
class AudienceNetwork
{
public:
    static constexpr const char* JavaClass = "com.facebook.ads.AdSettings";
    static AudienceNetwork& Get() { return Service<AudienceNetwork>::Get(); }
    virtual ~AudienceNetwork() = default;

    virtual void setDataProcessingOptions(const std::vector<std::string>& options) = 0;
    virtual void setDataProcessingOptions(const std::vector<std::string>& options, int country, int state) = 0;
};

}
