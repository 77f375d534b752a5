#pragma once

/// Throws, saying what is wrong, when the cup's data name levels or items that there are not, or a level that its players' fewer moves
/// would spare; or when a difficulty has no levels.
void CheckCup(const std::filesystem::path& assets);
