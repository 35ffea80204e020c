#ifndef QVO_CAPI_DOCUMENT_RECORDS_H
#define QVO_CAPI_DOCUMENT_RECORDS_H

/** Types for document.h: a conference's documents. */

#include "qvo/types.h"

typedef struct tagQvoCreateFolderParam {
    char confId[16];
    uint32_t permissionType;
    char name[256];
} tagQvoCreateFolderParam;

/** A document or a folder. */
typedef struct tagQvoDocFileInfo {
    uint32_t reserved1;
    uint32_t reserved2;
    char fileGuid[256];
    char fileName[256];
    uint32_t reserved3;
    uint32_t reserved4;
} tagQvoDocFileInfo;

typedef struct tagQvoDocFileList {
    uint32_t numOfDoc;
    tagQvoDocFileInfo* docFileInfo;
} tagQvoDocFileList;

#ifdef __cplusplus
static_assert(sizeof(tagQvoCreateFolderParam) == 276);
static_assert(sizeof(tagQvoDocFileInfo) == 528);
#endif

#endif
