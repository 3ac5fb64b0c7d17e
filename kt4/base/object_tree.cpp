#include "kt4/base/object_tree.h"

#include <algorithm>
#include <limits>
#include <vector>

static constexpr std::int16_t free_slot = -1;
static constexpr std::int32_t image_head = 52;
static constexpr std::int32_t most_objects = std::numeric_limits<std::int16_t>::max();

static TRLinks links(const TRTree& tree, std::int32_t number)
{
    TRLinks links;
    std::memcpy(&links, TRObjectPointer(tree, number), sizeof links);
    return links;
}

static void set(TRTree& tree, std::int32_t number, std::int16_t TRLinks::*link, std::int32_t value)
{
    TRLinks changed = links(tree, number);
    changed.*link = static_cast<std::int16_t>(value);
    std::memcpy(TRObjectPointer(tree, number), &changed, sizeof changed);
}

Result TRNew(TRTree& tree, std::int32_t size, TRRemoveProcedure remove)
{
    if (size < static_cast<std::int32_t>(sizeof(TRLinks)))
        return bad_argument;
    tree = {};
    tree.size = size;
    tree.remove = remove;
    return 0;
}

void TRRelease(TRTree& tree)
{
    tree = {};
}

std::byte* TRObjectPointer(const TRTree& tree, std::int32_t number)
{
    return dds_bytes(tree.store).data() + std::ptrdiff_t {number - 1} * tree.size;
}

std::int32_t TRValidObject(const TRTree& tree, std::int32_t number)
{
    const bool valid = number >= 1 && number <= tree.count && links(tree, number).parent != free_slot;
    return valid ? 0 : not_found;
}

// The number of a slot that holds the object, the one freed last before all others.
static std::int32_t TR_getfree(TRTree& tree, const void* object)
{
    std::int32_t number = tree.free_head;
    if (number) {
        tree.free_head = links(tree, number).next;
        --tree.freed;
        std::memcpy(TRObjectPointer(tree, number), object, static_cast<std::size_t>(tree.size));
        return number;
    }
    if (tree.count == most_objects)
        return table_full;
    if (const Result grown = DDSStuff(tree.store, object, tree.size); !grown.ok())
        return grown;
    return ++tree.count;
}

// Where a chain of brothers begins: at the parent, or at the top.
static void set_first(TRTree& tree, std::int32_t parent, std::int32_t number)
{
    if (parent)
        set(tree, parent, &TRLinks::first_son, number);
    else
        tree.root = number;
}

static void link(TRTree& tree, std::int32_t number, std::int32_t parent, std::int32_t after)
{
    const std::int32_t next = after ? links(tree, after).next
        : parent                    ? links(tree, parent).first_son
                                    : static_cast<std::int16_t>(tree.root);
    const auto narrow = [](std::int32_t value) { return static_cast<std::int16_t>(value); };
    const TRLinks place {0, narrow(parent), narrow(next), narrow(after)};
    std::memcpy(TRObjectPointer(tree, number), &place, sizeof place);
    if (next)
        set(tree, next, &TRLinks::previous, number);
    if (after)
        set(tree, after, &TRLinks::next, number);
    else
        set_first(tree, parent, number);
}

// The brother after which a new object comes, 0 for the first place; not_found when the place names none.
static std::int32_t TR_search_brother(const TRTree& tree, std::int32_t parent, std::int32_t place)
{
    std::int32_t brother = links(tree, parent).first_son;
    if (!brother || place == tree_place::first)
        return 0;
    for (std::int32_t next = brother; next; next = links(tree, next).next) {
        brother = next;
        if (brother == place)
            return brother;
    }
    return place == tree_place::last ? brother : not_found;
}

std::int32_t TRNewRoot(TRTree& tree, const void* object)
{
    const std::int32_t number = TR_getfree(tree, object);
    if (number > 0)
        link(tree, number, 0, 0);
    return number;
}

std::int32_t TRAddObject(TRTree& tree, std::int32_t parent, std::int32_t place, const void* object)
{
    if (TRValidObject(tree, parent) < 0)
        return not_found;
    const std::int32_t brother = TR_search_brother(tree, parent, place);
    if (brother < 0)
        return brother;
    const std::int32_t number = TR_getfree(tree, object);
    if (number > 0)
        link(tree, number, parent, brother);
    return number;
}

std::int32_t TRRemoveObject(TRTree& tree, std::int32_t number)
{
    if (TRValidObject(tree, number) < 0)
        return not_found;
    if (tree.remove)
        tree.remove(tree, number, TRObjectPointer(tree, number));
    TRRemoveObjectSons(tree, number);

    const TRLinks old = links(tree, number);
    if (old.next)
        set(tree, old.next, &TRLinks::previous, old.previous);
    if (old.previous)
        set(tree, old.previous, &TRLinks::next, old.next);
    else
        set_first(tree, old.parent, old.next);
    set(tree, number, &TRLinks::parent, free_slot);
    set(tree, number, &TRLinks::next, tree.free_head);
    tree.free_head = number;
    ++tree.freed;
    return 0;
}

std::int32_t TRRemoveObjectSons(TRTree& tree, std::int32_t number)
{
    if (TRValidObject(tree, number) < 0)
        return not_found;
    while (const std::int32_t son = links(tree, number).first_son)
        TRRemoveObject(tree, son);
    return 0;
}

std::int32_t TRGetSon(const TRTree& tree, std::int32_t number)
{
    return TRValidObject(tree, number) < 0 ? not_found : links(tree, number).first_son;
}

std::int32_t TRGetNext(const TRTree& tree, std::int32_t number)
{
    return TRValidObject(tree, number) < 0 ? not_found : links(tree, number).next;
}

std::int32_t TRRawBrowse(const TRTree& tree, std::int32_t after)
{
    for (std::int32_t number = after + 1; after >= 0 && number <= tree.count; ++number)
        if (TRValidObject(tree, number) == 0)
            return number;
    return -1;
}

// Whether every object has its one place below the top, and all other slots form the chain of the free ones:
// then no walk goes round in circles.
static bool links_are_sound(const TRTree& tree)
{
    struct Place {
        std::int32_t number, parent, previous;
    };
    std::vector<Place> places {{tree.root, 0, 0}};
    std::int32_t objects = 0;
    while (!places.empty()) {
        const auto [number, parent, previous] = places.back();
        places.pop_back();
        if (number == 0)
            continue;
        if (TRValidObject(tree, number) < 0)
            return false;
        const TRLinks at = links(tree, number);
        if (at.parent != parent || at.previous != previous)
            return false;
        ++objects;
        places.push_back({at.next, parent, number});
        places.push_back({at.first_son, number, 0});
    }
    if (objects + std::int64_t {tree.freed} != tree.count)
        return false;
    std::int32_t free = tree.free_head;
    for (std::int32_t i = 0; i < tree.freed; ++i) {
        if (free < 1 || free > tree.count || links(tree, free).parent != free_slot)
            return false;
        free = links(tree, free).next;
    }
    return free == 0;
}

Result TRSetTreeFromPointer(TRTree& tree, std::span<const std::byte> image)
{
    if (image.size() < image_head)
        return bad_argument;
    const auto word = [&](int place) { return load_little<std::int32_t>(image.data() + 4 * place); };
    TRTree loaded;
    loaded.count = word(0);
    loaded.freed = word(1);
    loaded.root = word(2);
    loaded.size = word(3);
    loaded.free_head = word(4);
    loaded.remove = tree.remove;
    const auto objects = image.subspan(image_head);
    const bool whole = loaded.count >= 0 && loaded.count <= most_objects
        && loaded.size >= static_cast<std::int32_t>(sizeof(TRLinks))
        && objects.size() / static_cast<std::size_t>(loaded.size) >= static_cast<std::size_t>(loaded.count);
    if (!whole)
        return bad_argument;
    const Result stored = DDSStuff(loaded.store, objects.data(), loaded.count * loaded.size);
    if (!stored.ok())
        return stored;
    if (!links_are_sound(loaded))
        return bad_argument;
    tree = std::move(loaded);
    return 0;
}
