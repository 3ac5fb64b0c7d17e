// Adding and deleting keys. Whatever must be read is read before the first byte changes: a failure leaves the
// index as it was.
#include "kt4/volumes/tree.h"

#include <algorithm>

namespace volumes {

// Limit for a merged block, separator included: a block of 480 bytes, a separator of 20 and a
// neighbour of 503 still merge; with 504 in the neighbour, an entry moves over instead.
static constexpr int most_after_merge = 1003;
// Checked after an entry is taken out: a block with 501 bytes of entries looks for a neighbour,
// one with 502 stays as it is.
static constexpr int underfull = 501;

namespace {

// An entry as blocks hold it.
struct Entry {
    EntryBytes bytes {};
    int size = 0;

    Entry(const EntryForm& form, const std::byte* from)
        : size(form.size(from))
    {
        std::copy_n(from, size, bytes.begin());
    }
    std::int32_t son() const { return load_big<std::int32_t>(bytes.data()); }
    std::int32_t count() const { return load_big<std::int32_t>(bytes.data() + 8); }
    void set(std::int32_t son, std::int32_t count)
    {
        store_big<std::int32_t>(bytes.data(), son);
        store_big<std::int32_t>(bytes.data() + 8, count);
    }
};

// Works on the path that a search has left in the index: path[level].entry is the place in the
// block of that level, and -1 stands for the left son in front of all entries. The path must lead
// to the place of the change.
class Change {
public:
    explicit Change(BTIndex& changed)
        : index(changed)
        , blocks(live(changed.blocks))
        , form(changed.form)
    {
        // Comes before the first change: insert may add a block at each level it climbs, and
        // running out halfway would leave the tree torn.
        blocks.expect_room(static_cast<int>(index.path.size()));
    }

    void insert(int level, int at, Entry entry);
    void remove();
    void count_keys(int change);

private:
    Block& at_level(int level) { return node(index, level); }
    Entry entry_at(const Block& block, int at) const { return {form, &block.bytes[at]}; }
    void put(Block& block, int at, std::span<const std::byte> bytes);
    void put(Block& block, int at, const Entry& entry)
    {
        put(block, at, std::span(entry.bytes).first(entry.size));
    }
    void take_out(Block& block, int at, int size);
    Entry split(Block& block, int at, const Entry& entry);
    void grow(const Entry& entry);
    void shrink();
    bool merge_or_rebalance(int level);
    void merge(Block& left, Block& right, Entry separator);
    void set_count(Block& parent, int at, std::int32_t keys);
    void count_up(int level);
    void change_record(int BTIndexRecord::*figure, int change);

    BTIndex& index;
    Blocks& blocks;
    const EntryForm& form;
};

}

// Moves the tail from its end backwards, as the two ranges may overlap, and raises the length only
// afterwards, because the move needs the old end. The caller makes sure that the bytes fit.
void Change::put(Block& block, int at, std::span<const std::byte> bytes)
{
    const auto begin = block.bytes.begin();
    const auto length = static_cast<int>(bytes.size());
    std::copy_backward(begin + at, begin + end_of(block), begin + end_of(block) + length);
    std::ranges::copy(bytes, begin + at);
    block.set_half(16, used(block) + length);
    blocks.touch(block);
}

void Change::take_out(Block& block, int at, int size)
{
    const auto begin = block.bytes.begin();
    std::fill(
        std::copy(begin + at + size, begin + end_of(block), begin + at), begin + end_of(block), std::byte {});
    block.set_half(16, used(block) - size);
    blocks.touch(block);
}

// ---- Counts: how many keys lie below each son

void Change::set_count(Block& parent, int at, std::int32_t keys)
{
    if (!form.counted)
        return;
    // The head holds the left son's count as it is, while an entry's count includes its own key.
    // With 40 keys below, that is 40 in the head or 41 in the entry.
    if (at == -1)
        parent.set_word(12, keys);
    else
        parent.set_word(at + 8, keys + 1);
    blocks.touch(parent);
}

// Goes from the given level up to the root, because the total of each block rests on the count
// that the step before has put right.
void Change::count_up(int level)
{
    for (; form.counted && level > 0; --level)
        set_count(at_level(level - 1), index.path[level - 1].entry, total(form, at_level(level)));
}

void Change::count_keys(int change)
{
    change_record(&BTIndexRecord::entries, change);
    ++blocks.changes;
}

void Change::change_record(int BTIndexRecord::*figure, int change)
{
    Block& chunk = blocks.get(index.chunk, id("*CHK"));
    BTIndexRecord record = index_record(chunk, index.number);
    record.*figure += change;
    set_index_record(chunk, index.number, record);
    blocks.touch(chunk);
}

// ---- Adding

void Change::insert(int level, int at, Entry entry)
{
    for (;;) {
        Block& block = at_level(level);
        if (used(block) + entry.size <= entry_room) {
            put(block, at, entry);
            count_up(level);
            return;
        }
        entry = split(block, at, entry);
        if (level == 0) {
            grow(entry);
            return;
        }
        --level;
        Block& parent = at_level(level);
        // The left half has lost keys, so its count in the parent is set anew. The right half
        // brings its count along in the entry, which goes directly behind the place the path came
        // through.
        const int own = index.path[level].entry;
        set_count(parent, own, total(form, block));
        at = behind(form, parent, own);
    }
}

// The middle entry goes up, with a new block to its right. When the new entry belongs there itself, it goes
// up instead.
Entry Change::split(Block& block, int at, const Entry& entry)
{
    // `cut` ends at the last entry that begins in front of the middle. With ten entries of 100
    // bytes the middle is 504 bytes behind the head, so the entry at 500 goes up, five stay and
    // four move to the right.
    const int middle = head_size + used(block) / 2 + 4;
    const int end = end_of(block);
    int cut = head_size;
    for (int next = cut; next < std::min(middle, end); next += size_at(form, block, next))
        cut = next;
    Entry up = at == cut ? entry : entry_at(block, cut);
    const int from = at == cut ? cut : cut + up.size;

    Block& right = blocks.add(id("*BTR"));
    right.checked = block.checked;
    // The son of the entry that goes up holds the keys between it and the right half, so it
    // becomes the left son there. Its count loses the 1 for the entry's own key.
    set_left(right, up.son(), up.count() - 1);
    put(right, head_size, std::span(block.bytes).subspan(from, end - from));
    take_out(block, cut, end - cut);
    if (at < cut)
        put(block, at, entry);
    else if (at > cut)
        put(right, at - from + head_size, entry);
    up.set(right.word(4), total(form, right) + 1);
    return up;
}

// The root keeps its address: what it held goes one level down.
void Change::grow(const Entry& entry)
{
    Block& root = at_level(0);
    Block& lower = blocks.add(id("*BTR"));
    lower.checked = root.checked;
    // The first 8 bytes, the address among them, stay with each block. The zeros also set the
    // root's length to 0, so that put starts with an empty block.
    std::copy(root.bytes.begin() + 8, root.bytes.end(), lower.bytes.begin() + 8);
    std::fill(root.bytes.begin() + 8, root.bytes.end(), std::byte {});
    set_left(root, lower.word(4), total(form, lower));
    put(root, head_size, entry);
    change_record(&BTIndexRecord::levels, 1);
}

// ---- Deleting

void Change::remove()
{
    int level = index.level;
    int at = index.path[level].entry;
    if (Block& block = at_level(level); left_son(block) != -1) {
        // The next key takes its place, and goes from its leaf.
        const Entry gone = entry_at(block, at);
        // The next key after one in an inner block must stand in a leaf; if it doesn't, the tree
        // is broken. This is found out before anything changes.
        if (!move_on(index) || left_son(at_level(index.level)) != -1)
            leave(volume_error::damaged);
        Entry next = entry_at(at_level(index.level), index.path[index.level].entry);
        const Entry leaf = next;
        next.set(gone.son(), gone.count());
        take_out(block, at, gone.size);
        if (used(block) + next.size <= entry_room) {
            put(block, at, next);
        } else {
            // The next key can be longer than the old one. insert then splits the block, and the
            // path no longer fits. The key stands twice for now, here and in its leaf, so a new
            // search and one step forward lead to the leaf's entry.
            insert(level, at, next);
            const std::int32_t reference = load_big<std::int32_t>(leaf.bytes.data() + 4);
            if (!search(index, leaf.bytes.data(), reference, form.doubles ? Match::exact : Match::key)
                || !move_on(index))
                leave(volume_error::damaged);
        }
        level = index.level;
        at = index.path[level].entry;
    }
    // After a merge the path one level up stands at the separator, which the next round takes out.
    // That can leave the parent too small in its turn.
    for (;; --level, at = index.path[level].entry) {
        Block& block = at_level(level);
        take_out(block, at, size_at(form, block, at));
        count_up(level);
        if (level == 0 || used(block) > underfull || !merge_or_rebalance(level))
            break;
    }
    shrink();
}

void Change::merge(Block& left, Block& right, Entry separator)
{
    separator.set(left_son(right), left_count(right) + 1);
    put(left, end_of(left), separator);
    put(left, end_of(left), std::span(right.bytes).subspan(head_size, used(right)));
    blocks.free(right.word(4));
}

// Takes up a neighbour, or gets its nearest entry by way of the parent. After the first it answers true, and
// the parent stands at the entry between the two, which must go.
bool Change::merge_or_rebalance(int level)
{
    Block& parent = at_level(level - 1);
    Block& block = at_level(level);
    int& own = index.path[level - 1].entry;
    const int next = behind(form, parent, own);
    const bool to_right = next < end_of(parent);
    if (!to_right && own == -1)
        return false;
    const int between = to_right ? next : own;
    const int left_place = to_right ? own : before(form, parent, own);
    const Entry separator = entry_at(parent, between);
    const std::int32_t address = to_right ? separator.son() : son_at(parent, left_place);
    Block* found = nullptr;
    try {
        found = &node(index, address, false);
    } catch (const LeaveException&) {
        return false;  // a damaged neighbour: the block may stay small
    }
    Block& neighbour = *found;
    const int grown = used(block) + separator.size;
    if (grown > most_after_merge || &neighbour == &block)
        return false;
    if (grown + used(neighbour) <= most_after_merge) {
        Block& left = to_right ? block : neighbour;
        merge(left, to_right ? neighbour : block, separator);
        set_count(parent, left_place, total(form, left));
        own = between;
        return true;
    }
    const int nearest = to_right ? head_size : before(form, neighbour, end_of(neighbour));
    Entry moved = entry_at(neighbour, nearest);
    // A move is made only when the neighbour holds more than this block would with the separator,
    // and when the entry going up fits into the parent in place of the old one.
    if (grown >= used(neighbour) || used(parent) - separator.size + moved.size > entry_room)
        return false;

    // The entries turn round the parent: the separator comes down and takes the right block's left
    // son, while the neighbour's nearest entry goes up and leaves its own son as the new left son.
    // The old left son must be read before set_left overwrites it.
    Entry down = separator;
    Block& right = to_right ? neighbour : block;
    down.set(left_son(right), left_count(right) + 1);
    put(block, to_right ? end_of(block) : head_size, down);
    set_left(right, moved.son(), moved.count() - 1);
    take_out(neighbour, nearest, moved.size);
    moved.set(right.word(4), total(form, right) + 1);
    take_out(parent, between, separator.size);
    put(parent, between, moved);
    set_count(parent, left_place, total(form, to_right ? block : neighbour));
    count_up(level - 1);
    return false;
}

void Change::shrink()
{
    // A root without entries but with a left son takes in what that son holds, and the tree loses
    // a level. This repeats while the new content is empty too; an empty leaf stays as the root.
    for (Block* root = &at_level(0); used(*root) == 0 && left_son(*root) != -1;) {
        const Block& son = node(index, left_son(*root), false);
        std::copy(son.bytes.begin() + 8, son.bytes.end(), root->bytes.begin() + 8);
        blocks.touch(*root);
        blocks.free(son.word(4));
        change_record(&BTIndexRecord::levels, -1);
    }
}

}

using namespace volumes;

Result BTAddKey(BTIndex& index, const EntryBytes& entry)
{
    return guarded([&] {
        live(index.blocks).trim();
        const std::int32_t reference = BTGetReference(entry);
        const bool doubles = index.form.doubles;
        if (search(index, entry.data(), reference, doubles ? Match::exact : Match::key))
            return Result {doubles ? 0 : volume_error::double_key};
        Change change(index);
        Entry added(index.form, entry.data());
        store_big<std::int32_t>(added.bytes.data() + 4, reference);
        added.set(-1, 1);
        const BTIndex::Step& last = index.path[index.level];
        // After a search without a hit the path stands at the entry in front of the gap, or at -1,
        // so the new key goes behind it.
        change.insert(index.level, behind(index.form, node(index, index.level), last.entry), added);
        change.count_keys(1);
        index.current = entry;
        index.place = BTIndex::Place::at_key;
        return Result {0};
    });
}

Result BTDeleteKey(BTIndex& index, const EntryBytes& entry)
{
    return guarded([&] {
        live(index.blocks).trim();
        const std::int32_t reference = BTGetReference(entry);
        if (!search(index, entry.data(), reference, index.form.doubles ? Match::exact : Match::key))
            return Result {volume_error::no_key};
        if (node(index, index.level).word(index.path[index.level].entry + 4) != reference)
            return Result {volume_error::no_key};  // the key of another record
        Change change(index);
        change.remove();
        change.count_keys(-1);
        index.current = entry;
        index.place = BTIndex::Place::behind_key;
        return Result {0};
    });
}
