#include "kt4/base/pointer.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>

namespace {

// Stands in front of each block.
struct alignas(std::max_align_t) Head {
    std::int32_t size;
    std::int32_t room;
};

int nallox = 0;

Head& head_of(void* block)
{
    return static_cast<Head*>(block)[-1];
}

void* or_end(void* block)
{
    if (!block)
        Kt2ToolErr(out_of_memory, 1);
    return block;
}

}

void* kt2newptr(std::int32_t size)
{
    return kt2newptrclear(size);
}

void* kt2newptrclear(std::int32_t size)
{
    if (size < 0)
        return nullptr;
    auto* head = static_cast<Head*>(std::calloc(1, sizeof(Head) + static_cast<std::size_t>(size)));
    if (!head)
        return nullptr;
    *head = {size, size};
    return head + 1;
}

void kt2disposeptr(void* block)
{
    if (block)
        std::free(&head_of(block));
}

std::int32_t kt2getptrsize(const void* block)
{
    return block ? static_cast<const Head*>(block)[-1].size : 0;
}

Result kt2setptrsize(void* block, std::int32_t size)
{
    return kt2setptrsizeclear(block, size);
}

Result kt2setptrsizeclear(void* block, std::int32_t size)
{
    if (!block || size < 0)
        return bad_argument;
    Head& head = head_of(block);
    if (size > head.room)
        return out_of_memory;
    if (size > head.size)
        std::memset(
            static_cast<std::byte*>(block) + head.size, 0, static_cast<std::size_t>(size - head.size));
    head.size = size;
    return 0;
}

void* kt2malloc(std::size_t size)
{
    ++nallox;
    return or_end(std::malloc(std::max<std::size_t>(size, 1)));
}

void* kt2realloc(void* block, std::size_t size)
{
    return or_end(std::realloc(block, std::max<std::size_t>(size, 1)));
}

void kt2free(void* block)
{
    if (!block)
        return;
    --nallox;
    std::free(block);
}

char* ktnew_strncpy(const char* text, std::size_t n)
{
    auto* copy = static_cast<char*>(kt2malloc(n + 1));
    std::memset(copy, 0, n + 1);
    std::memcpy(copy, text, strnlen(text, n));
    return copy;
}

int kt2mleak()
{
    return nallox;
}
