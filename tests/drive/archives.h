// What happens to the archives of a story outside its program.
#pragma once

#include <string>

namespace drive {

class Archives {
public:
    explicit Archives(std::string home)
        : home(std::move(home))
    {
    }

    std::string plant(const std::string& seed);  // a copy of tests/seeds/SEED; answers the archive's name
    void hold(const std::string& archive);       // as another program does, until released
    void release();
    void damage(const std::string& archive);
    void damage_first_page(const std::string& archive);                         // which leads to all others
    void damage_record(const std::string& archive, const std::string& record);  // "TBAI 22"
    void add_company(const std::string& archive, const std::string& name);      // with a warehouse of its own
    void add_warehouse(const std::string& archive, const std::string& name);    // "02", of the first company
    void open_previous_year(const std::string& archive);                        // beside the present one
    std::string file_of(const std::string& archive) const;

private:
    void work_on(const std::string& archive);
    void write_over(const std::string& archive, int from, int length);

    std::string home;
};

}
