/*
 * Writes a given name straight into the heading's text, replacing what stood there.
 */
#include "game/library/screen/common_list_category_item.h"

#include "engine/interface/text.h"

COMPONENT(CommonListCategoryItem, Component, textCategoryName)

void CommonListCategoryItem::Init(const std::string& name) { textCategoryName->SetText(name); }
