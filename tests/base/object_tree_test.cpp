/*
 * Builds trees whose objects lie in one store and refer to each other by number, starting at 1.
 * The fixture makes a tree with a root named r, add puts objects into it, and shape spells the
 * result as text, so that order and nesting can be compared at once. Removal is watched through a
 * procedure handed to TRNew, and a stored image is loaded into a second tree.
 */
#include "kt4/base/object_tree.h"

#include <gtest/gtest.h>

#include <cstddef>
#include <string>
#include <vector>

// The tree keeps its links at the start of the object, so they must remain the first member; the
// test of damaged images also counts on that.
struct Object {
    TRLinks links;
    char name = 0;
};

// Outside the fixture, because the removal procedure in SetUp captures nothing. SetUp empties it,
// as it outlives a single test.
static std::string removed;

class ObjectTreeTest : public testing::Test {
protected:
    void SetUp() override
    {
        removed.clear();
        const auto note = [](TRTree&, std::int32_t, std::byte* object) {
            removed += reinterpret_cast<const Object*>(object)->name;
        };
        ASSERT_EQ(TRNew(tree, sizeof(Object), note), 0);
        const Object top {.name = 'r'};
        root = TRNewRoot(tree, &top);
    }
    std::int32_t add(std::int32_t parent, std::int32_t place, char name)
    {
        const Object object {.name = name};
        return TRAddObject(tree, parent, place, &object);
    }
    // Writes a name, then its sons in parentheses, then goes on to the next brother; a number of 0
    // or less ends the row.
    static std::string shape(const TRTree& tree, std::int32_t first)
    {
        std::string text;
        for (std::int32_t at = first; at > 0; at = TRGetNext(tree, at)) {
            text += reinterpret_cast<const Object*>(TRObjectPointer(tree, at))->name;
            if (const std::int32_t son = TRGetSon(tree, at))
                text += '(' + shape(tree, son) + ')';
        }
        return text;
    }

    TRTree tree;
    std::int32_t root = 0;
};

TEST_F(ObjectTreeTest, objects_stand_where_they_were_put)
{
    EXPECT_EQ(root, 1);
    const std::int32_t b = add(root, tree_place::last, 'b');
    const std::int32_t d = add(root, tree_place::last, 'd');
    add(root, tree_place::first, 'a');
    // A number as the place means directly behind that object, so c follows b.
    add(root, b, 'c');
    const std::int32_t x = add(d, tree_place::first, 'x');
    // x exists, but as a son of d, so it cannot mark a place among the sons of the root.
    EXPECT_EQ(add(root, x, 'z'), not_found);
    EXPECT_EQ(add(99, tree_place::first, 'z'), not_found);
    EXPECT_EQ(shape(tree, tree.root), "r(abcd(x))");
}

TEST_F(ObjectTreeTest, a_removed_branch_leaves_its_numbers_to_the_next_objects)
{
    const std::int32_t a = add(root, tree_place::first, 'a');
    const std::int32_t b = add(a, tree_place::first, 'b');
    add(b, tree_place::first, 'c');
    add(root, tree_place::last, 'e');
    EXPECT_EQ(TRRemoveObject(tree, a), 0);
    // The whole branch goes, and the procedure sees a parent before its sons.
    EXPECT_EQ(removed, "abc");
    EXPECT_EQ(TRRemoveObject(tree, b), not_found);
    EXPECT_EQ(TRRawBrowse(tree, 0), root);
    // The raw walk goes by number, passes over the freed 2, 3 and 4, and ends with -1.
    EXPECT_EQ(TRRawBrowse(tree, root), 5);
    EXPECT_EQ(TRRawBrowse(tree, 5), -1);
    // Freed numbers are given out again, lowest first here; only then does the store grow to 6.
    for (const std::int32_t number : {a, b, 4, 6})
        EXPECT_EQ(add(root, tree_place::last, 'n'), number);
    EXPECT_EQ(shape(tree, tree.root), "r(ennnn)");
}

TEST_F(ObjectTreeTest, a_stored_tree_comes_back_and_a_damaged_one_is_refused)
{
    const std::int32_t a = add(root, tree_place::first, 'a');
    add(a, tree_place::first, 'b');
    add(root, tree_place::last, 'c');
    TRRemoveObject(tree, a);
    // The head takes 52 bytes, of which the five numbers below fill the first 20; the rest stay
    // zero. The objects follow, freed ones included, so the list of free numbers survives.
    std::vector<std::byte> image(52);
    const std::int32_t head[] = {tree.count, tree.freed, tree.root, tree.size, tree.free_head};
    std::memcpy(image.data(), head, sizeof head);
    const auto objects = dds_bytes(tree.store);
    image.insert(image.end(), objects.begin(), objects.end());

    TRTree loaded;
    ASSERT_EQ(TRSetTreeFromPointer(loaded, image), 0);
    EXPECT_EQ(shape(loaded, loaded.root), "r(c)");
    EXPECT_EQ(loaded.free_head, a);

    EXPECT_EQ(TRSetTreeFromPointer(loaded, std::span(image).first(image.size() - 1)), bad_argument);
    // Object 4, named c, stands at index 3 behind the freed 2 and 3.
    constexpr std::size_t last_object = 52 + 3 * sizeof(Object);
    // The root follows itself, or is its own grandson.
    for (const std::size_t link :
        {52 + offsetof(TRLinks, next), last_object + offsetof(TRLinks, first_son)}) {
        std::vector<std::byte> damaged = image;
        // A link is 16 bits, low byte first. With either circle a walk such as shape would not
        // end, so loading has to refuse it.
        store_little<std::int16_t>(damaged.data() + link, 1);
        EXPECT_EQ(TRSetTreeFromPointer(loaded, damaged), bad_argument) << link;
    }
    // The refused images have left the tree loaded before them in place.
    EXPECT_EQ(shape(loaded, loaded.root), "r(c)");
}
