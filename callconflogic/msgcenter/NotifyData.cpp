/*
 * Makes the text and number forms of notification data and copies borrowed data on request.
 */
#include "msgcenter/NotifyData.h"

NotifyData::NotifyData(const char* text)
    : m_data(text), m_type(TypeOf<char>()), m_keep([](const void* data, size_t) {
          const auto copy = std::make_shared<const std::string>(static_cast<const char*>(data));
          return Owner(copy, copy->c_str());
      }) {}

NotifyData NotifyData::Number(uintptr_t number) {
    NotifyData data;
    data.m_data = reinterpret_cast<const void*>(number);
    return data;
}

NotifyData NotifyData::Keep() const {
    NotifyData kept = *this;
    // Null data, data that already has an owner, and plain numbers come back as they are.
    if (!m_data || m_owner || !m_keep) return kept;
    kept.m_owner = m_keep(m_data, m_count);
    kept.m_data = kept.m_owner.get();
    return kept;
}
