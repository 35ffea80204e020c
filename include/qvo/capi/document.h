#ifndef QVO_CAPI_DOCUMENT_H
#define QVO_CAPI_DOCUMENT_H

#include "qvo/capi/document_records.h"

/** Creates a folder for a conference's documents. Answered by OnCreateFolderResult (not in C). The other
 * functions for documents are in qvo/capi/control.h. */
QVO_API int qvo_conf_create_conf_doc(const tagQvoCreateFolderParam* folderParam);

#endif
