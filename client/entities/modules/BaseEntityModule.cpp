/*
 * Clear drops the wait for packages before a new life begins, so the next life starts without old
 * requests.
 */
#include "client/entities/modules/BaseEntityModule.h"

namespace Ombrin {

BaseEntityModule::~BaseEntityModule() = default;

void BaseEntityModule::Clear() {
    m_missing.Forget();
    BeginNewLife();
}

bool BaseEntityModule::CheckNeedMiniResUpdate(const std::vector<std::string>& miniResList) {
    return m_missing.Await(miniResList, engine::Bind<&BaseEntityModule::OnMiniResUpdateComplete>(this));
}

}
