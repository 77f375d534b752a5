#pragma once

#include "engine/drawing/Picture.h"

#include <filesystem>

/// Pictures side by side, row below row.
namespace ContactSheet
{

using Row = std::vector<Engine::Picture>;

Engine::Picture Shrunk(const Engine::Picture& picture, int height);
void Save(const std::vector<Row>& rows, const std::filesystem::path& file);

}
