// What this person's Norvo remembers between runs: the place of its window, the archive opened last
// and who logged in to it.
#pragma once

#include <cstddef>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace norvo {

std::string desk_place_setting();
void keep_desk_place(std::string_view place);
std::string last_archive_setting();
void keep_last_archive(std::string_view path);
std::string last_user_setting();
void keep_last_user(std::string_view name);
std::vector<std::byte> window_places_setting();
void keep_window_places(std::span<const std::byte> table);

std::string columns_setting();  // the lists' columns, as a person chose them
void keep_columns(std::string_view columns);

}
