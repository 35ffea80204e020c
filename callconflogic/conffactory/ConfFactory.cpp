#include "conffactory/ConfFactory.h"

ConfFactory& ConfFactory::GetInstance() {
    static auto& instance = *new ConfFactory;
    return instance;
}

IConfFactory* GetConfFactory() {
    return &ConfFactory::GetInstance();
}

ConfFactory::ConfFactory() = default;
