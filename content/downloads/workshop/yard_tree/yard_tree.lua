YardFile "yard_tree"
