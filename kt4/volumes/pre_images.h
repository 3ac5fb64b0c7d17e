// The old content of blocks as it lies beside their file: a copy each, with a check word in it.
#pragma once

#include "kt4/volumes/blocks.h"

#include <optional>

namespace volumes {

FileSpec pre_image_path(const FileSpec& spec);

// Turns a block into its saved copy.
void make_pre_image(std::span<std::byte> block);

// What a file of them holds: each block once, as it was at the last sync point.
struct PreImages {
    std::map<std::int32_t, std::unique_ptr<Block>> blocks;
    std::int64_t end = 0;  // behind the last good one
};
// Copies that never became safe are left out: their blocks haven't been written over yet. A damaged one among
// good ones answers volume_error::damaged: then nothing may be put back.
Result read_pre_images(OpenFile& file, PreImages& images);

}
