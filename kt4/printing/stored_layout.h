// Layouts and modules as resources and saved prints hold them. Reading trusts no length or offset; writing a
// value that has no room leaves with outside_range.
#pragma once

#include "kt4/forms/stored_image.h"
#include "kt4/printing/layout.h"

namespace printing {

inline constexpr Code layout_resource = id("prla");
inline constexpr Code module_resource = id("prmd");

std::vector<std::byte> stored_module(Module module);
// Its modules are resources of their own, with these ids.
std::vector<std::byte> stored_layout(PageLayout layout, const std::vector<Code>& modules);

// The layout with its modules behind it.
std::vector<std::byte> layout_block(PageLayout layout);
Result read_layout_block(std::span<const std::byte> block, PageLayout& layout);

// Pieces for other stored forms, both ways. Fields are written at the image's end; the answer is their end.
void transfer_font(forms::Image& image, std::size_t at, BandFont& font);
std::size_t transfer_fields(
    forms::Image& image, std::size_t at, std::size_t count, std::vector<BandField>& fields);
// When writing, the image grows to hold them.
void transfer_bytes(forms::Image& image, std::size_t at, std::size_t length, std::string& bytes);
void transfer_bytes(forms::Image& image, std::size_t at, std::size_t length, std::vector<std::byte>& bytes);

}
