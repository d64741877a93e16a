#pragma once

#include "game/core/save/save_manager.h"
#include "game/core/util/json_utils.h"
#include "game/groups/data/task_lists.h"

// A list of records under one key of the save. Nothing of it is kept in memory: the save may become another pupil's.
template <class Record>
struct SavedList {
    std::string (ClassroomSave::*get)() const;
    void (ClassroomSave::*set)(std::string_view);
    std::string_view key;  // of a list whose records change, or are removed by the player

    std::vector<Record> All() const {
        const std::string text = (*SaveManager::Instance().*get)();
        if (text.empty()) return {};
        return JsonUtils::FromJson<Record>(text, "saved tasks").value_or(std::vector<Record>());
    }

    std::vector<std::shared_ptr<Record>> Where(auto matches) const {
        std::vector<std::shared_ptr<Record>> found;
        for (Record& record : All()) {
            if (matches(record)) found.push_back(std::make_shared<Record>(std::move(record)));
        }
        return found;
    }

    // In the place of the first that matches, else at the end.
    void Put(const Record& record, auto matches) const {
        std::vector<Record> records = All();
        const auto known = std::ranges::find_if(records, matches);
        if (known == records.end()) {
            records.push_back(record);
        } else {
            *known = record;
        }
        Write(records);
    }

    void Remove(auto matches) const {
        std::vector<Record> records = All();
        if (std::erase_if(records, matches) > 0) Write(records);
    }

    void Write(const std::vector<Record>& records) const {
        SaveManager& save = *SaveManager::Instance();
        const std::string text = JsonUtils::ToJson(records);
        if (!key.empty()) TaskLists::CountChanges(key, (save.*get)(), text);
        (save.*set)(text);
    }
};
