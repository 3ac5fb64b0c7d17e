// What the database keeps in the first bytes of every card and of every row.
#pragma once

#include "rules/record.h"

namespace database {

struct CardHeader {
    // It has the fields of any_card. Records of rows say so too: they are as long.
    static constexpr bool has_card_header = true;
};

struct RowHeader;

namespace card_header {

struct Stamp {
    TypedField<CardHeader, holds::Date> day;
    TypedField<CardHeader, holds::Bits> time;
    TypedField<CardHeader, std::int32_t> user;
};

inline constexpr Stamp created {{{0, 4, 2}}, {{0, 6, 4}}, {{0, 12, 2}}};
inline constexpr Stamp modified {{{0, 14, 2}}, {{0, 16, 4}}, {{0, 20, 2}}};
inline constexpr TypedField<CardHeader, std::int32_t> rows {{0, 22, 4}};

}

// What the database numbers a card with; 0 until it is stored.
inline std::int32_t card_number(stored::ConstPlace card)
{
    return RecordView<CardHeader>(card)[any_card::number];
}
inline void set_card_number(stored::Place card, std::int32_t number)
{
    RecordRef<CardHeader>(card).set(any_card::number, number);
}

namespace row_header {
inline constexpr TypedField<RowHeader, std::int32_t> card {{0, 0, 4}};
inline constexpr TypedField<RowHeader, std::int32_t> place {{0, 4, 2}};  // from 1
}

}
