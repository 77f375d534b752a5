#pragma once

#include "engine/resources/Resources.h"
#include "foundation/utility/ColoredDebug.h"

namespace Q7NModule::Utility
{

/// Settings from a JSON asset, or a default where there is none.
template <class T> class JsonTextAssetLoader
{
public:
    JsonTextAssetLoader(std::string path, T defaultInstance) : path(std::move(path)), defaultInstance(std::move(defaultInstance)) {}

    /// False when the instance is the default one. An asset that cannot be read is shown to the developer.
    bool TryLoad(T& instance) const
    {
        instance = defaultInstance;
        return Engine::Guard([&]
        {
            const auto asset = Engine::Resources::Load<Engine::TextAsset>(path);
            if (!asset) return false;
            try
            {
                T loaded;
                Engine::FromJson(loaded, Engine::ParseJson(asset->text));
                instance = std::move(loaded);
                return true;
            }
            catch (const std::exception&)
            {
                ColoredDebug::Log("Json 전환에 실패했습니다. " + asset->text, DebugColor::Red);
            }
            return false;
        });
    }

    /// Assets are only read here; it says so.
    void Save(const T& instance) const { ColoredDebug::Log("에디터에서만 가능한 작업입니다. 확인해주세요.", DebugColor::Red); }

private:
    std::string path;
    T defaultInstance;
};

}
