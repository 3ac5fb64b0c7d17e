// Blocks that stay at one address.
#pragma once

#include "kt4/base/error.h"

#include <cstddef>
#include <cstdint>

// None when memory is short.
void* kt2newptr(std::int32_t size);
void* kt2newptrclear(std::int32_t size);
void kt2disposeptr(void* block);
std::int32_t kt2getptrsize(const void* block);
// In place: a block that shrank can grow again, beyond its first size it is out_of_memory.
Result kt2setptrsize(void* block, std::int32_t size);
Result kt2setptrsizeclear(void* block, std::int32_t size);

// Counted blocks, for tools and tests that look for lost ones. Without memory the process ends.
void* kt2malloc(std::size_t size);
void* kt2realloc(void* block, std::size_t size);
void kt2free(void* block);
char* ktnew_strncpy(const char* text, std::size_t n);  // the first n characters, or up to a zero
int kt2mleak();                                        // how many are not yet freed
