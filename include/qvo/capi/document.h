#ifndef QVO_CAPI_DOCUMENT_H
#define QVO_CAPI_DOCUMENT_H

#include "qvo/capi/document_records.h"

/** Creates a folder for the documents of a conference. What else can be done with documents:
 * qvo/capi/control.h. Answered by OnCreateFolderResult. */
QVO_API int qvo_conf_create_conf_doc(const tagQvoCreateFolderParam* folderParam);

#endif
