// What a print has shown, or a question was about, to tell whether it is still so. Whoever writes on its
// strength reads the same again inside his transaction, where nobody else can change it any more:
//
//     Transaction transaction;
//     Fingerprint now;
//     if (const Result read = now.add_all(scan(DBIN::by_code())); !read.ok())
//         return read;
//     if (now != printed)
//         return refusal::printed_data_changed;
//
// A job on cards that stand each by itself leaves those that have changed as they are, and names them.
#pragma once

#include "database/filed.h"
#include "kt4/base/error.h"

#include <functional>
#include <span>
#include <string_view>

namespace norvo {

class Fingerprint {
public:
    Fingerprint() = default;
    explicit Fingerprint(const auto& seen) { add(seen); }

    void add(std::span<const std::byte> bytes)
    {
        const std::string_view text(reinterpret_cast<const char*>(bytes.data()), bytes.size());
        value = 31 * value + std::hash<std::string_view>()(text);
    }
    template <class Of, class Storage> void add(const BasicRecord<Of, Storage>& record)
    {
        add(std::span<const std::byte>(record.bytes()));
    }
    template <class Head, class Row> void add(const WholeCard<Head, Row>& card)
    {
        add(card.head);
        for (const auto& row : card.rows)
            add(row);
    }
    void add(const database::CardImage& card)
    {
        add(std::span(card.head));
        for (const auto& row : card.rows)
            add(std::span(row));
    }
    // Of a whole scan; answers how that ended.
    Result add_all(auto&& records)
    {
        for (const auto& record : records)
            add(record);
        return records.result();
    }

    bool operator==(const Fingerprint&) const = default;

private:
    std::size_t value = 0;
};

}
