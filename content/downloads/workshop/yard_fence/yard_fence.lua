YardFile "yard_fence"
