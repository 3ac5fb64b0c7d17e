// The names that the generated headers layouts/XXXX.h give to a layout and its bands, and a band as a report
// fills it.
#pragma once

#include "kt4/base/record.h"
#include "rules/record.h"

namespace norvo {

template <class Of> struct LayoutName {
};

template <class Of> struct BandName {
    Code id = 0;
};

// Copies the values of a record of an archive to the fields with the same ids.
void fill_band(const Kt2Image& band, Code archive, std::span<const std::byte> record);

// All bands of a layout have the same fields, each band its own values. They stay until they are changed, and
// live as long as the report.
template <class Of> class Band : public RecordRef<Of> {
public:
    Band(Code id, const Kt2Image& image)
        : RecordRef<Of>(image.data)
        , id(id)
        , image(image)
    {
    }

    template <class Value> Band& set(const TypedField<Of, Value>& field, stored::Given<Value> value)
    {
        RecordRef<Of>::set(field, value);
        return *this;
    }
    // Takes the fields that the layout borrows from this record's archive; the others stay.
    template <class From, class Storage> Band& fill(const BasicRecord<From, Storage>& record)
    {
        fill_band(image, From::code, record.bytes());
        return *this;
    }
    // Adds these figures of another band to its own.
    template <class... Fields> Band& add_up(const RecordRef<Of>& other, const Fields&... fields)
    {
        (this->add(fields, other[fields]), ...);
        return *this;
    }
    void copy(const RecordRef<Of>& other)
    {
        std::ranges::copy(other.bytes().first(Of::length), image.data.begin());
    }
    void clear() { stored::blank(image.data.first(Of::length), Of::texts); }

    operator BandName<Of>() const { return {id}; }

    const Code id;
    const Kt2Image image;
};

}
